// What the user types in, in a row. It says editingFinished when Enter goes down, and when the focus has left the
// row for another place in its window. Qt says so, too, when another window or a menu takes the focus for a while: then
// the user goes on typing afterwards.
//
// After each entry the whole page is locked until it has been read. What the user types into the next field meanwhile
// is kept, and typed as soon as the field is unlocked.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QSignalBlocker>
#include <QTimer>

#include <memory>
#include <utility>
#include <vector>

class EntryField : public QLineEdit
{
public:
    explicit EntryField(CFdtControlBase& row) : QLineEdit(&row), m_row(row) {}

protected:
    bool event(QEvent* event) override
    {
        if (event->type() == QEvent::KeyPress) {
            const bool isKept = Keep(*static_cast<QKeyEvent*>(event));
            TypeKeptKeys();
            if (isKept) return true;
        }
        if (event->type() == QEvent::ReadOnlyChange && !isReadOnly()) {
            m_canBeUnlocked = true;
            QTimer::singleShot(0, this, [this] { TypeKeptKeys(); });
        }
        return QLineEdit::event(event);
    }
    void keyPressEvent(QKeyEvent* event) override
    {
        if (isReadOnly() || !m_row.IsRestOfLostWord(*event)) QLineEdit::keyPressEvent(event);
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        {
            const QSignalBlocker quiet(this);
            QLineEdit::focusOutEvent(event);
        }
        if (m_row.HoldsFocus()) return;
        m_keptKeys.clear();
        Q_EMIT editingFinished();
    }

private:
    static bool IsTab(const QKeyEvent& key) { return key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab; }
    static bool IsEnter(const QKeyEvent& key) { return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter; }

    // Not behind half a word that was there before: the device's value takes its place.
    bool Keep(const QKeyEvent& key)
    {
        if (m_patience.hasExpired()) m_keptKeys.clear(); // The user does not expect them any more.
        const bool isFirst = m_keptKeys.empty();
        const bool isCharacter = CFdtControlBase::IsCharacter(key);
        if (isFirst && (!isReadOnly() || !m_canBeUnlocked || isModified() || !isCharacter)) return false;
        if (!isCharacter && !IsTab(key) && !IsEnter(key) && key.key() != Qt::Key_Backspace) return false;
        if (isCharacter && !isFirst && IsEnter(*m_keptKeys.back())) // He enters the value once more.
            while (!m_keptKeys.empty() && !IsTab(*m_keptKeys.back()))
                m_keptKeys.pop_back();
        m_keptKeys.emplace_back(key.clone());
        m_patience.setRemainingTime(5000);
        return true;
    }
    // A Tab among them leads to the next field, which is locked then, and keeps the rest.
    void TypeKeptKeys()
    {
        if (isReadOnly() || m_keptKeys.empty()) return;
        const auto keys = std::exchange(m_keptKeys, {});
        if (m_patience.hasExpired()) return;
        const QPointer<QWidget> page = window(); // An entry may close it.
        for (const auto& key : keys)
            if (page && page->focusWidget()) QCoreApplication::sendEvent(page->focusWidget(), key.get());
    }

    CFdtControlBase& m_row;
    std::vector<std::unique_ptr<QKeyEvent>> m_keptKeys;
    QDeadlineTimer m_patience;    // Since the last of them.
    bool m_canBeUnlocked = false; // Some values are never entered.
};
