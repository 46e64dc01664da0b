// The edit model of the online user interface, where users view and edit the parameters of the connected multiplexer.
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
    COnlineEditModel() : m_methods(*this), m_deviceChecks(*this) {}

    // Views that are built into this user interface. All other views come from the DTM.
    enum BuiltInView : int
    {
        EventLog = 9999,
        Progress = 99999,
        MethodPage = 999999
    };

    void CreateUI() override;
    void Shutdown() override;
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText) override;
    bool HandleEvent(CUIEventBase& event) override;

    bool IsEditable() const override;
    bool CanClose() override; // Returns false while a device method is running.

    void BuildLayout(); // Loads the current layout and all strings from the DTM.

    // Calls BuildLayout(), or postpones it until the running device method or device check ends.
    void ReloadLayout();
    bool IsLayoutOutdated() const { return m_isLayoutOutdated; }

    // While a device method is running, these functions disable the buttons and hide the toolbar and navigation tree.
    void UpdateButtonStates();
    void UpdateToolbarAndNavigation();

    void ShowBuiltInView(BuiltInView view); // Discards a value that the user is still entering.
    void FocusWhenEnabled(QWidget& widget) { m_focus.FocusWhenEnabled(widget); }

    // Returns the value of a DTM property, such as "IsIdentityCheckNeeded". Returns true if the property is missing.
    bool IsCheckNeeded(std::u16string_view itemName) const;
    void LeaveProgressViewUnlessRunning() { m_deviceChecks.ClosePageUnlessRunning(); }
    void RequestPrint();

private:
    enum ButtonId : int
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

    void AddEventLog();
    CReadEventLogView* GetEventLog() const; // Returns null if this multiplexer has no event log.
    void SetUpActionArea();
    void SetUpToolbar();
    void ReadOnlineState();
    void LoadLayout();
    void StartDeviceChecks();
    void RequestClose();
    void OnDtmInfoUpdate(std::u16string_view dtmInfoXml);
    void OnConnected();
    void ReadCyclicInterval();
    Variant GetDtmItem(std::u16string_view name) const; // Returns an empty value if the DTM does not have the item.

    IApplicationView* GetActiveView() const; // Returns null if the active view is built in, such as the event log.
    void ReloadActiveView();
    void RefreshActiveView(); // Shows the DTM's current values, and requests new ones from the multiplexer.
    void RefreshCyclicParameters();
    void RequestReads(std::vector<std::uint32_t> parameters);
    void ApplyParameterHandling(const XmlDocument& viewData) const;
    void KeepRejectedEntry(const XmlNode& value) const;
    void ShowValues(const XmlDocument& values);
    void OnParameterChanged(std::u16string_view id);
    bool WriteValue(CControlEvent& event, std::u16string_view value);
    bool SendRequest(EditRequestKind kind, std::u16string_view text); // Returns false if the DTM rejects the request.
    void TrimViews();
    bool IsRecentView(int id) const;

    ComPtr<IParameterAccess> m_parameterAccess; // Null after Shutdown(), or if the DTM does not support this interface.
    CCustomControlFactory m_controlFactory;
    CMethodProxy m_methods;
    CConsistencyUploaderProxy m_deviceChecks;
    FocusKeeper m_focus;
    bool m_isOnline = false;
    bool m_skipsViewRefresh = false; // Event handlers set this if HandleEvent() should not refresh the view.

    // Set by the layout or the user. Empty until the first layout is loaded.
    std::optional<bool> m_isNavigationHidden;
    bool m_isLayoutOutdated = false;

    std::set<int> m_dtmViewIds;      // The views loaded from the DTM.
    std::deque<int> m_recentViewIds; // Newest first.

    std::set<Text> m_receivedParameters; // The parameters read since the multiplexer was connected.
    std::set<Text> m_unlockedParameters; // Parameters unlocked because they were read after the active view was opened.
    std::set<Text> m_rejectedEntries;    // The parameters whose fields still show a value that the DTM rejected.

    std::vector<std::uint32_t> m_cyclicParameters;
    std::chrono::milliseconds m_cyclicReadInterval{5000};
    CTimerView m_cyclicReadTimer{[this] { RefreshCyclicParameters(); }};

    // Parameters whose read request was rejected by the DTM. m_readRetryTimer sends the requests again.
    std::vector<std::uint32_t> m_parametersToReadAgain;
    CTimerView m_readRetryTimer{[this] { RequestReads(m_parametersToReadAgain); }};

    MessageReceiver m_postponedCalls; // Runs RequestPrint() when the current event has been handled.
};
