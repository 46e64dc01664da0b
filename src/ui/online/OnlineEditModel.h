// The parameters of the connected multiplexer. It shows their views, has values read that change by themselves, and
// writes what the user enters. The checks at the beginning and device methods have pages of their own, which take the
// whole window until they have ended.
//
// A value is locked from the moment in which its view is opened until it has been read from the multiplexer. After an
// entry all values are read again, while the user goes on.
#pragma once

#include "fdt/IParameterAccess.h"
#include "platform/MessageReceiver.h"
#include "platform/Xml.h"
#include "ui/framework/EditModelBase.h"
#include "ui/online/ConsistencyUploaderProxy.h"
#include "ui/online/CustomControlFactory.h"
#include "ui/online/FocusKeeper.h"
#include "ui/online/MethodProxy.h"
#include "ui/online/TimerView.h"

#include <deque>
#include <optional>
#include <set>
#include <vector>

class CReadEventLogView;
class IApplicationView;

class COnlineEditModel final : public CEditModelBase
{
public:
    COnlineEditModel() : m_methods(*this), m_consistency(*this) {}

    // Views that the DTM does not describe. They are neither filled by it nor removed.
    enum OwnView : int
    {
        EventLog = 9999,
        Progress = 99999,
        MethodPage = 999999
    };

    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t code, std::u16string_view text) override;
    bool HandleEvent(CUIEventBase& event) override;
    bool IsEditable() const override; // Only while the DTM is online; a page of a method also without it.
    bool CanClose() override;         // Not while a method runs.

    void BuildLayout();  // Anew, with all texts, as the DTM describes it now.
    void ReloadLayout(); // The same, but not before a method or a check has ended.
    bool IsLayoutOutdated() const { return m_isLayoutOutdated; }
    void EnableButtons();             // Those that can be used now.
    void ShowTools();                 // These buttons, tree and toolbar: not while a method runs.
    void TakeWindowFor(OwnView view); // What the user has typed and not entered is forgotten.
    void GiveFocusTo(QWidget& widget) { m_focus.GiveTo(widget); }
    bool IsNeeded(std::u16string_view check) const; // As the DTM says, or does not say.
    void LeaveProgressView() { m_consistency.OnOffline(); }
    void RequestPrint();

private:
    enum Button : int
    {
        ToggleNavigation = 10,
        Print = 11,
        Help = 100,
        Close = 101
    };

    bool OnActionEvent(CActionEvent& event) override;
    bool OnCommandEvent(CCommandEvent& event) override;
    bool OnViewActivatedEvent(CViewActivatedEvent& event) override;
    bool OnViewRequestEvent(CViewRequestEvent& event) override;
    bool OnBitEnumSetEvent(CBitEnumSetEvent& event) override;
    bool OnComboBoxSetEvent(CComboBoxSetEvent& event) override;
    bool OnTextDataSetEvent(CTextDataSetEvent& event) override;
    bool OnGenericSetEvent(CGenericSetEvent& event) override;

    // The window
    void AddEventLog();
    CReadEventLogView* GetEventLog() const; // Null if the multiplexer has none.
    void SetUpActionArea();
    void SetUpToolbar();
    void ReadOnlineState();
    void LoadLayout();
    void StartDeviceChecks();
    void AskToClose();
    void OnDtmInfoUpdate(std::u16string_view text);
    void OnConnected();
    void ReadCyclicInterval();
    Variant GetItem(std::u16string_view name) const; // Empty if the DTM does not know it.

    // Views and values
    IApplicationView* GetActiveView() const; // Null for one of the own views.
    void ReloadActiveView();
    void RefreshActiveView(); // And has all its values read from the multiplexer.
    void RefreshCyclicParameters();
    void RequestReads(std::vector<std::uint32_t> parameters);
    void ApplyParameterHandling(const XmlDocument& values) const;
    void KeepFromRefused(const XmlNode& value) const;
    void ShowValues(const XmlDocument& values); // In the active view.
    void OnParameterChanged(std::u16string_view id);
    bool Write(CControlEvent& event, std::u16string_view value);
    bool Request(EditRequestKind kind, std::u16string_view text); // False if it is refused.
    void TrimViews();
    bool IsRecentView(int id) const;

    ComPtr<IParameterAccess> m_parameters; // Null after Shutdown, or if the DTM has none.
    CCustomControlFactory m_controlFactory;
    CMethodProxy m_methods;
    CConsistencyUploaderProxy m_consistency;
    FocusKeeper m_focus;
    bool m_isOnline = false;
    bool m_needsNoRefresh = false;         // The event at work, when it has ended.
    std::optional<bool> m_hidesNavigation; // The user's wish. Nothing before the first layout.
    bool m_isLayoutOutdated = false;
    std::set<int> m_describedViews; // By the DTM, since the layout was built.

    std::deque<int> m_recentViews; // The newest first.
    std::set<Text> m_readValues;   // The parameters whose values have come since the multiplexer was connected.

    // Of the active view.
    std::set<Text> m_unlockedValues; // The parameters whose values have come since it was opened.
    std::set<Text> m_refusedEntries; // The parameters whose last entry was refused. It stays in sight.
    std::vector<std::uint32_t> m_cyclicParameters;
    std::chrono::milliseconds m_cyclicInterval{5000};
    CTimerView m_cyclicTimer{[this] { RefreshCyclicParameters(); }};
    std::vector<std::uint32_t> m_refusedParameters; // The DTM had no room for their reads.
    CTimerView m_refusedTimer{[this] { RequestReads(m_refusedParameters); }};

    MessageReceiver m_messages; // For what has to wait until an event has ended.
};
