// The page for the multiplexer's event log. The buttons are disabled while the multiplexer processes a request.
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
    explicit CReadEventLogView(ComPtr<ITavrelAccess> dtm); // If `dtm` is null, the buttons do nothing.

    void UpdateTexts(); // Translates all labels into the DTM's current language.
    void ReleaseDtm() { m_dtm = nullptr; }
    void StopWaitingForResponse(); // Call this when the DTM goes offline, or the page may wait forever.

    void OnActivate() override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;
    void UpdateControlStates() override;

protected:
    QPushButton* AddButton(const QRect& place, std::u16string_view textKey, std::u16string_view defaultText,
                           std::function<void()> onClick);

    // Reads the next event. If `eventToAcknowledge` is not 0, acknowledges that event first.
    void RequestEvent(std::uint8_t eventToAcknowledge);

    QPushButton* m_resetButton;
    QPushButton* m_acknowledgeButton;

private:
    QGroupBox* AddGroup(const QRect& place, std::u16string_view titleKey, std::u16string_view defaultText);
    QLineEdit* AddField(int labelLeft, const QRect& fieldPlace, std::u16string_view labelKey,
                        std::u16string_view defaultText);
    void resizeEvent(QResizeEvent* event) override;
    void ShowLogEvent(std::u16string_view xml);
    void SetWaitingForResponse(bool isWaiting);
    void UpdateButtons();

    struct TranslatedText
    {
        Text key;
        Text defaultText; // Shown if the DTM has no text for `key`.
        std::function<void(std::u16string_view)> setText;
    };

    ComPtr<ITavrelAccess> m_dtm;
    std::vector<TranslatedText> m_translatedTexts;
    std::vector<QPushButton*> m_buttons;

    // The widgets that grow with the page, and their minimum widths.
    std::vector<std::pair<QWidget*, int>> m_minimumWidths;
    QLineEdit* m_eventCount;
    QLineEdit* m_eventNumber;
    QLineEdit* m_time;
    QLineEdit* m_loopNumber;
    QLineEdit* m_logText;

    std::uint8_t m_lastEventNumber = 0; // The displayed event, to which the Acknowledge button applies.
    bool m_isWaitingForResponse = false;
    FocusKeeper m_focus;
};

// The event log page of multiplexers that can delete all events with a single command.
class CReadEventLogView2 final : public CReadEventLogView
{
public:
    explicit CReadEventLogView2(ComPtr<ITavrelAccess> dtm);
};
