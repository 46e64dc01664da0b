// Shows a progress page while the DTM checks the identity of the multiplexer and then reads all values.
#pragma once

#include "fdt/IParameterAccess.h"
#include "fdt/IUserInteraction.h"
#include "platform/ComPtr.h"

#include <QTimer>

#include <optional>

class CConsistencyView;
class COnlineEditModel;
class CTextProvider;
class CUIController;

class CConsistencyUploaderProxy
{
public:
    explicit CConsistencyUploaderProxy(COnlineEditModel& owner);

    void Init(CUIController& controller, const ComPtr<IParameterAccess>& dtm, const CTextProvider& texts);

    void ReleaseDtm() { m_userInteraction = nullptr; }

    enum ProgressState
    {
        Idle,
        WaitingForProgress, // Waiting for the first progress report of a check.
        Running
    };
    ProgressState GetState() const { return m_state; }

    void PrepareForDeviceChecks(); // Opens the progress page. Must be called before the DTM starts the checks.

    // Handles notifications about device checks. Returns true if the notification needs no further handling.
    bool UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);

    // Closes the progress page, unless a check is still running. Call this when the expected check does not start, for
    // example because the DTM rejected the request.
    void ClosePageUnlessRunning();
    void ShowNormalView();

private:
    void ShowProgressView();
    void Finish();
    void ReportUploadFailure();

    // Updates the progress page. If `percent` is empty, the progress bar does not change.
    void ShowStatus(std::u16string_view textKey, std::optional<int> percent = {});
    CConsistencyView* GetProgressView() const;

    COnlineEditModel& m_owner;
    CUIController* m_controller = nullptr;
    const CTextProvider* m_texts = nullptr;
    ComPtr<IUserInteraction> m_userInteraction; // Null if the DTM does not support this interface.
    ProgressState m_state = Idle;
    // If true, an upload (reading all values) follows the identity check, so the progress page must stay open.
    bool m_isUploadExpected = false;
    // Closes the progress page if the expected upload does not start.
    QTimer m_uploadStartTimeout;
};
