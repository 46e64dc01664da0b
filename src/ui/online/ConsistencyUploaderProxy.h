// Shows the checks with which the DTM begins: whether the right multiplexer is connected, and the reading of all its
// values. One page shows their progress from the first to the last; then the normal views return.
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

    void LetGoOfDtm() { m_user = nullptr; }

    enum State
    {
        Idle,
        Started, // Asked for, or between two steps.
        Running
    };
    State GetState() const { return m_state; }

    void Start();                                               // Before the DTM is asked for the checks.
    bool UpdateUI(std::int32_t code, std::u16string_view text); // True if it was about the checks.
    void OnOffline();                                           // What has not begun yet will not come any more.
    void ShowNormalView();

private:
    void ShowProgressView();
    void Finish();
    void ReportFailure();
    void Show(std::u16string_view textKey, std::optional<int> percent = {}); // Without a number the bar stays.
    CConsistencyView* GetProgressView() const;

    COnlineEditModel& m_owner;
    CUIController* m_controller = nullptr;
    const CTextProvider* m_texts = nullptr;
    ComPtr<IUserInteraction> m_user; // Null if the DTM has none.
    State m_state = Idle;
    bool m_uploadFollows = false; // After the check that runs.
    QTimer m_patience;            // With that upload: somebody may have asked for the check alone.
};
