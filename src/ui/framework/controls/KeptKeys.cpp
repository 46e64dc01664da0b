#include "ui/framework/controls/KeptKeys.h"

#include "ui/framework/controls/FdtControlBase.h"

#include <QCoreApplication>
#include <QPointer>
#include <QTimer>

#include <chrono>
#include <utility>

using namespace std::chrono_literals;

static constexpr auto c_pause = 1s;    // Between two words.
static constexpr auto c_patience = 5s; // Later the user does not expect them any more.

static bool IsTab(const QKeyEvent& key) { return key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab; }
static bool IsEnter(const QKeyEvent& key) { return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter; }

// With the arrows a list or a date goes to its next value.
static bool IsEntry(const QKeyEvent& key)
{
    return CFdtControlBase::IsCharacter(key) || key.key() == Qt::Key_Up || key.key() == Qt::Key_Down;
}

static bool MovesCursor(const QKeyEvent& key)
{
    return key.key() == Qt::Key_Left || key.key() == Qt::Key_Right || key.key() == Qt::Key_Home ||
           key.key() == Qt::Key_End;
}

void KeptKeys::Watch(QWidget& input)
{
    input.installEventFilter(this);
    m_row.installEventFilter(this);
}

void KeptKeys::SetLocked(bool locked)
{
    if (std::exchange(m_isLocked, locked) == locked) return;
    if (locked && std::exchange(m_isInWord, false)) m_lostWord.setRemainingTime(c_pause);
    if (locked) return;
    m_canBeUnlocked = true;
    QTimer::singleShot(0, this, [this] { Type(); });
}

bool KeptKeys::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::FocusOut && !m_row.HoldsFocus()) { // He works elsewhere.
        m_isInWord = false;
        m_keys.clear();
    }
    if (event->type() == QEvent::MouseButtonPress) m_keys.clear();
    // What an input does not take comes to the row, too.
    return event->type() == QEvent::KeyPress && watched == m_row.window()->focusWidget() &&
           HoldBack(*static_cast<QKeyEvent*>(event));
}

bool KeptKeys::HoldBack(const QKeyEvent& key)
{
    if (IsRestOfLostWord(key)) return true;
    if (m_patience.hasExpired() || MovesCursor(key)) m_keys.clear();
    if (m_keys.empty() && !m_isLocked) {
        if (CFdtControlBase::IsCharacter(key)) m_isInWord = true;
        if (IsTab(key) || IsEnter(key)) m_isInWord = false;
        return false;
    }
    const bool isKept = m_keys.empty() ? m_canBeUnlocked && IsEntry(key)
                                       : IsEntry(key) || IsTab(key) || IsEnter(key) || key.key() == Qt::Key_Backspace;
    if (isKept)
        Keep(key);
    else if (CFdtControlBase::IsCharacter(key))
        m_lostWord.setRemainingTime(c_pause);
    Type();
    return isKept;
}

// Until a pause, Enter or Backspace. Keys without a text, like Shift, are part of it.
bool KeptKeys::IsRestOfLostWord(const QKeyEvent& key)
{
    if (m_lostWord.hasExpired()) return false;
    const bool isCharacter = CFdtControlBase::IsCharacter(key);
    if (!key.text().isEmpty()) m_lostWord.setRemainingTime(isCharacter ? c_pause : 0s);
    return isCharacter;
}

void KeptKeys::Keep(const QKeyEvent& key)
{
    if (IsEntry(key) && !m_keys.empty() && IsEnter(*m_keys.back())) // He enters the value once more.
        while (!m_keys.empty() && !IsTab(*m_keys.back()))
            m_keys.pop_back();
    m_keys.emplace_back(key.clone());
    m_patience.setRemainingTime(c_patience);
}

void KeptKeys::Type()
{
    if (m_isLocked || m_keys.empty()) return;
    const auto keys = std::exchange(m_keys, {});
    if (m_patience.hasExpired()) return;
    const QPointer<QWidget> page = m_row.window(); // An entry may close it.
    for (const auto& key : keys)
        if (page && page->focusWidget()) QCoreApplication::sendEvent(page->focusWidget(), key.get());
}
