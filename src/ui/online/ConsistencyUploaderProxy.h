// Shows a progress page while the DTM checks the connected device. The check has two steps: the identity check finds
// out whether the expected multiplexer is connected, and the consistency upload reads all its values. The page stays
// open until both steps have ended.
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

    enum State
    {
        Idle,
        WaitingForProgress, // Waiting for the first progress report of a step.
        Running
    };
    State GetState() const { return m_state; }

    void StartProgress(); // Opens the progress page. Must be called before the DTM starts the checks.

    // Returns true if the notification belongs to the device checks. In this case, the caller must not handle it.
    bool UpdateUI(std::int32_t code, std::u16string_view text);

    // Must be called when the DTM will not start another step. Closes the progress page, unless a step is still
    // running.
    void FinishUnlessRunning();
    void ShowNormalView();

private:
    void ShowProgressView();
    void Finish();
    void ReportFailure();

    // Updates the progress page. If `percent` is empty, the progress bar does not change.
    void ShowStatus(std::u16string_view textKey, std::optional<int> percent = {});
    CConsistencyView* GetProgressView() const;

    COnlineEditModel& m_owner;
    CUIController* m_controller = nullptr;
    const CTextProvider* m_texts = nullptr;
    ComPtr<IUserInteraction> m_userInteraction; // Null if the DTM does not support this interface.
    State m_state = Idle;
    bool m_isUploadExpected = false; // The page stays open after the identity check, because an upload will follow.
    // Closes the progress page if no upload follows the identity check. This happens if only the identity check was
    // requested.
    QTimer m_uploadTimeout;
};
