// The event that the multiplexer has noted, and how many wait. The user acknowledges it or resets the multiplexer. Both
// take their time: the buttons are off until the answer comes.
#pragma once

#include "fdt/ITavrelAccess.h"
#include "platform/ComPtr.h"
#include "ui/framework/views/ApplicationViewBase.h"
#include "ui/online/FocusKeeper.h"

#include <functional>
#include <vector>

class QFrame;
class QGroupBox;
class QLineEdit;
class QPushButton;

class CReadEventLogView : public CApplicationViewBase
{
public:
    explicit CReadEventLogView(ComPtr<ITavrelAccess> dtm); // Null: it has no event log.

    void ShowTexts(); // In the language that the DTM has now.
    void LetGoOfDtm() { m_dtm = nullptr; }
    void StopWaiting(); // The DTM is not online any more: perhaps no answer will come.

    void OnActivate() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;
    void UpdateControlStates() override;

protected:
    QPushButton* AddButton(const QRect& place, std::u16string_view textKey, std::u16string_view otherwise,
                           std::function<void()> onClick);
    void Read(std::uint8_t acknowledged);

    QPushButton* m_reset;
    QPushButton* m_acknowledge;

private:
    QGroupBox* AddGroup(const QRect& place, std::u16string_view titleKey, std::u16string_view otherwise);
    QLineEdit* AddField(int left, const QRect& place, std::u16string_view labelKey, std::u16string_view otherwise);
    void resizeEvent(QResizeEvent* event) override;
    void ShowEvent(std::u16string_view xml);
    void WaitIf(bool isTaken);
    void UpdateButtons();

    struct TextPart
    {
        Text key;
        Text otherwise; // If the DTM does not know it.
        std::function<void(std::u16string_view)> show;
    };

    ComPtr<ITavrelAccess> m_dtm;
    std::vector<TextPart> m_textParts;
    std::vector<QPushButton*> m_buttons;
    std::vector<std::pair<QWidget*, int>> m_wideParts; // They grow with the page from this width on.
    QLineEdit* m_eventCount;
    QLineEdit* m_number;
    QLineEdit* m_time;
    QLineEdit* m_loop;
    QLineEdit* m_logText;

    std::uint8_t m_lastNumber = 0;
    bool m_isWaiting = false;
    FocusKeeper m_focus;
};

// For multiplexers that can also forget all events at once.
class CReadEventLogView2 final : public CReadEventLogView
{
public:
    explicit CReadEventLogView2(ComPtr<ITavrelAccess> dtm);
};
