// Shows a progress page while the DTM checks the identity of the multiplexer and reads all values.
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
        WaitingForProgress, // The progress page is open, but the DTM is not reporting progress yet.
        Running
    };
    ProgressState GetState() const { return m_state; }

    void PrepareForDeviceChecks(); // Opens the progress page. Call this before asking the DTM to start the checks.

    // Handles notifications about device checks. Returns false if the caller must handle the notification.
    bool UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);

    // Closes the progress page if the DTM is not reporting progress, for example because it rejected the request.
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

    // True if the DTM will read all values after the identity check.
    bool m_isUploadExpected = false;

    // Closes the progress page if the DTM does not start reading the values in time.
    QTimer m_uploadStartTimeout;
};
