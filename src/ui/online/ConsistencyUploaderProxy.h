// Shows the progress of the device checks that the DTM runs after it has connected. The identity check finds out
// whether the right multiplexer is connected. The consistency upload then reads all values of the multiplexer. The
// progress page stays open during both steps, and then the normal views return.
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
        Started, // The checks have been requested, or the next step has not reported any progress yet.
        Running
    };
    State GetState() const { return m_state; }

    void Start(); // Must be called before the checks are requested from the DTM.

    // Returns true if the notification belongs to the checks. The caller must then not handle it.
    bool UpdateUI(std::int32_t code, std::u16string_view text);

    // Must be called when no further step will begin. Returns to the normal views, unless a step is still running.
    void FinishUnlessRunning();
    void ShowNormalView();

private:
    void ShowProgressView();
    void Finish();
    void ReportFailure();

    // Without `percent`, the progress bar does not change.
    void ShowStatus(std::u16string_view textKey, std::optional<int> percent = {});
    CConsistencyView* GetProgressView() const;

    COnlineEditModel& m_owner;
    CUIController* m_controller = nullptr;
    const CTextProvider* m_texts = nullptr;
    ComPtr<IUserInteraction> m_userInteraction; // Null if the DTM does not support this interface.
    State m_state = Idle;
    bool m_isUploadExpected = false; // A consistency upload must follow the identity check.
    // Limits the wait for the upload, because the identity check may have been requested without an upload.
    QTimer m_uploadTimeout;
};
