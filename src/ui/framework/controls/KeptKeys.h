// What the user types while a value is locked. After each entry its whole page is, until it has been read. Keys for the
// next value are kept meanwhile, and typed as soon as it is unlocked, so that a fast typist or a scanner finds nothing
// lost. A Tab among them leads to the next value, which is locked then, and keeps the rest. They are forgotten when he
// moves the cursor: he typed them over a selection that is gone then, and they would come behind the old value.
//
// The lock may also come in the middle of a word, whose beginning makes room for the value of the device, and before a
// page has been read for the first time nothing is kept. The rest of such a word is left out.
#pragma once

#include <QDeadlineTimer>
#include <QKeyEvent>
#include <QObject>

#include <memory>
#include <vector>

class CFdtControlBase;

class KeptKeys final : public QObject
{
public:
    explicit KeptKeys(CFdtControlBase& row) : m_row(row) {}

    // In which values are typed or picked, and its row: that has the focus for it while it is locked.
    void Watch(QWidget& input);
    void SetLocked(bool locked);
    bool AreExpected() const { return m_isLocked && m_canBeUnlocked; }

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    bool HoldBack(const QKeyEvent& key);
    bool IsRestOfLostWord(const QKeyEvent& key);
    void Keep(const QKeyEvent& key);
    void Type();

    CFdtControlBase& m_row;
    bool m_isLocked = false;
    bool m_canBeUnlocked = false; // Some values are never entered.
    bool m_isInWord = false;      // He has begun one, and not finished it.
    QDeadlineTimer m_lostWord;    // Runs while he types its rest.
    std::vector<std::unique_ptr<QKeyEvent>> m_keys;
    QDeadlineTimer m_patience; // Since the last of them.
};
