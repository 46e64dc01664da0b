// Tests the pages that the DTM sends to its user interfaces, and the handling of user input.
#include "DeviceModel/descriptions/MenuBuilder.h"

#include "DeviceModel/dataset/IAuditService.h"
#include "DeviceModel/descriptions/MenuUpdater.h"
#include "DeviceModel/descriptions/ParameterDescriptionBuilder.h"
#include "DeviceModel/descriptions/UIService.h"
#include "DeviceModel/methods/IMethod.h"
#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/parameters/BitEnumParameter.h"
#include "DeviceModel/parameters/EnumParameter.h"
#include "DeviceModel/parameters/HARTIndexArray.h"
#include "DeviceModel/parameters/IIndexParameter.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/Parameters.h"
#include "DeviceModel/parameters/StandardCollectionParameter.h"
#include "DeviceModel/parameters/StringParameter.h"
#include "fdt/ParameterStore.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/UserInfo.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Settings.h"
#include "platform/Thread.h"
#include "tests/DeviceModel/TestParameterStore.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/StandIns.h"

#include <array>

namespace {

// A method that does nothing when it is run. The tests use only its name, label, help text and
// visibility, which decide how a button for it is described and whether a layout contains it.
class MethodStandIn final : public IMethod
{
public:
    void ClearAbortRequest() override {}
    Text Run(const Text&, std::u16string_view, IMethod*) override { return {}; }
    void Abort() override {}
    void SetResponse(const Text&) override {}
    IMethod* GetCaller() const override { return nullptr; }
    IMethod* GetRunningSubMethod() const override { return nullptr; }
    std::uint32_t GetID() const override { return 20000; }
    const Text& GetName() const override { return m_name; }
    const Text& GetLabel() const override { return m_label; }
    void SetLabel(Text) override {}
    const Text& GetHelp() const override { return m_help; }
    void SetHelp(Text) override {}
    bool AddAbortMethod(IMethod&) override { return false; }
    bool HasAbortMethods() const override { return false; }
    bool GetVisible() const override { return m_isVisible; }
    void SetVisible(bool isVisible) override { m_isVisible = isVisible; }
    Text GetUIProgID() const override { return {}; }
    bool IsAbortMethodRun() const override { return false; }
    void SetAbortMethodRun(bool) override {}
    Text Execute(const Text&, IMethod*) override { return {}; }

private:
    // The label and the help text are language keys. They appear in the expected XML with "##" in
    // front, because the tests have no language file.
    const Text m_name = u"reset_method", m_label = u"reset_method_Label", m_help = u"reset_method_Help";
    bool m_isVisible = true;
};

// Records the IDs of the methods to be executed instead of running them. The only method that it
// can find by name is "reset_method".
class OperationsStandIn final : public IOperations
{
public:
    bool ExecuteMethod(std::uint32_t id, std::u16string_view) override
    {
        executed.push_back(id);
        return true;
    }
    bool ExecuteMethodByName(std::u16string_view, std::u16string_view) override { return false; }
    bool ReserveMethod() override { return false; }
    void ReleaseReservation() override {}
    bool CancelMethod() override { return false; }
    bool SetMethodResponse(const Text&) override { return false; }
    bool CanCancelWithoutAbortMethods() const override { return true; }
    bool IsMethodRunning() const override { return false; }
    IMethod* GetMethod(std::uint32_t) const override { return nullptr; }
    // Throws an exception for an unknown name instead of returning null. The code that builds the
    // data of a view has to cope with this, because the tag of a control can be a text that names
    // no method.
    IMethod* GetMethodByName(std::u16string_view name) const override
    {
        if (name == u"reset_method") return &method;
        throw CBaseException(Text(u"Operations"), BaseErrorCode::ItemNotFound, name);
    }

    // Mutable because GetMethodByName is const but returns a pointer through which the method can
    // be changed. Tests also use the member directly to hide the method.
    mutable MethodStandIn method;
    std::vector<std::uint32_t> executed;
};

// Keeps only the cached events, as short texts that are easy to compare. The other functions do
// nothing and report success or an empty result.
class AuditStandIn final : public IAuditService
{
public:
    void StartService() override {}
    void StopService() override {}
    bool IsServiceStarted() const override { return true; }
    bool StartTransaction() override { return true; }
    bool StopTransaction() override { return true; }
    void LogEvent(const Text&) override {}
    void LogStandardEvent(const Text&) override {}
    // Reduces the XML of an event to the store, the parameter, its name, and the old and new
    // display values, for example "1/19 busyretrycount 3 -> 4".
    void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) override
    {
        const XmlDocument document = LoadXml(event).document;
        const auto text = [&](std::u16string_view path) { return ToUtf8(document.SelectOne(path).InnerText()); };
        cached.push_back(std::to_string(store) + "/" + std::to_string(parameter) + " " +
                         text(u"//AuditTrailVariableEvent/@fdt:name") + " " +
                         text(u"//ChangedFrom/AuditTrailVariable/@fdt:display") + " -> " +
                         text(u"//ChangedTo/AuditTrailVariable/@fdt:display"));
    }
    void CommitCachedEvents(std::uint32_t) override {}
    void DiscardCachedEvents(std::uint32_t) override {}
    std::vector<Text> TakeCachedEvents(std::uint32_t, std::uint32_t) override { return {}; }

    std::vector<std::string> cached;
};

// A device model whose two stores contain the same parameters.
struct Device
{
    // Fills both stores in the same way, so a test can request the same ID from either store and
    // see only the differences that come from the store itself. The online store is active at the
    // end, but the tests pass a store ID with their requests and must get the values of that
    // store.
    Device()
    {
        for (TestParameterStore* store : {&offline, &online}) {
            CNumericParameter& retries =
                *store->factory.CreateNumericParameter(19, u"busyretrycount", ValueType::EUInt8);
            retries.SetLabel(u"busyretrycount_Label");
            retries.SetHelp(u"busyretrycount_Help");
            retries.AddRange(0, 5);
            // Writing the data gives this parameter a value with a time stamp from the test clock.
            // The other parameters are not written here, so in the online store they count as
            // values that the device has not sent.
            store->memory.WriteParameterData(19, std::array<std::uint8_t, 1>{3});

            CEnumParameter& gender = *store->factory.CreateEnumParameter(14, u"gender", ValueType::EEnum8);
            gender.AddPossibleValue(0, u"off", u"");
            // The value 7 has the index 1, so a test can tell the value of a choice from its
            // position in the list.
            gender.AddPossibleValue(7, u"on", u"");
            gender.SetHandling(ParameterAccess::Read);

            CBitEnumParameter& status = *store->factory.CreateBitEnumParameter(94, u"status", ValueType::EBitEnum8);
            status.AddPossibleValue(1, u"cold", u"cold_help");
            status.AddPossibleValue(2, u"hot", u"");
            status.SetStatusForValue(2, BitStatus::Error);
            store->factory.CreateStringParameter(88, u"message", ValueType::EPackedAscii, 32);
            store->factory.CreateStringParameter(120, u"long_tag", ValueType::EAscii, 32);
            store->factory.CreateDateParameter(90, u"date");

            CStandardCollectionParameter& loop = *store->factory.CreateCollection(500, u"loop");
            // Index 1 of the collection refers to parameter 19, so an indexed menu entry for it
            // leads to the same parameter as a direct one.
            loop.AddMember(1, 19, u"first", u"");
            // Must follow the writes above: the 3 then counts as applied, and the parameter is
            // described with modified="0" until a test enters another value.
            store->memory.GetBufferAdministration().CreateBeforeImage();
        }
        parameters.AddVirtualMemory(offline.memory, c_offlineStoreId);
        parameters.AddVirtualMemory(online.memory, c_onlineStoreId);
        parameters.SelectVirtualMemory(c_onlineStoreId);
    }

    Text Describe(std::uint32_t store, std::uint32_t id) { return service.GetParameterDescription(store, id); }
    // Returns "missing" if the description lacks the attribute, which keeps this case apart from
    // an empty attribute.
    std::string Attribute(std::uint32_t store, std::uint32_t id, std::u16string_view name)
    {
        return ToUtf8(LoadXml(Describe(store, id)).document.RootElement().AttributeValue(name).value_or(u"missing"));
    }

    TestClock clock; // Starts at 09:05:03.
    TestParameterStore offline, online{u"OnlineParameters", true};
    CParameters parameters;
    AuditStandIn audit;
    OperationsStandIn operations;
    // The menu builder also serves as the UI service in most tests. It refers to the stores, the
    // audit service and the operations, so these are declared before it.
    CMenuBuilder service{parameters, offline.services, audit, &operations};
    CUserInfo user;
};

// Returns the XML element of the view `id`, or an empty string if `layout` does not contain this view.
Text FindView(std::u16string_view layout, std::u16string_view id)
{
    // A null node means that the layout lacks the view. It must be checked before ToXml is called.
    const XmlNode view = LoadXml(layout).document.SelectOne(u"//GenericView[@viewId={}]", {id});
    return view ? view.ToXml() : Text();
}

} // namespace

// Without a language file, each text appears as "##" and its language key.
TEST(UIService, DescribesParametersAsXml)
{
    Device device;
    ParameterControlType type{};
    // The range of 0 to 5 appears twice, as attributes and as a validator. The time stamp consists
    // of hours, minutes, seconds and milliseconds, each four characters wide: 09:05:03.000 becomes
    // "   9   5   3   0".
    EXPECT_SAME_XML(device.service.GetParameterDescription(c_offlineStoreId, 19, type), uR"(
<ControlData tag="19" name="busyretrycount" label="##busyretrycount_Label" type="" value="3" unit="" dynamic="0"
  available="1" enabled="1" modified="0" parameterID="19" tooltip="##busyretrycount_Help" timestamp="   9   5   3   0"
  parameterType="EPrimitive" handling="ParameterHandlingBoth" visible="1" valueType="EUInt8" min="0" max="5">
  <Validator type="numericRange" min="0" max="5"/>
</ControlData>)");
    EXPECT_EQ(type, ParameterControlType::Number);

    const XmlDocument gender = LoadXml(device.Describe(c_offlineStoreId, 14)).document;
    EXPECT_SAME_XML(
        gender.SelectOne(u"//ChoiceCollection").ToXml(),
        u"<ChoiceCollection><Choice caption='##off' tag='0'/><Choice caption='##on' tag='7'/></ChoiceCollection>");
    EXPECT_EQ(device.Attribute(c_offlineStoreId, 14, u"enabled"), "0"); // The parameter is read-only.
    EXPECT_EQ(device.Attribute(c_offlineStoreId, 14, u"selectedIndex"), "0");

    const XmlDocument status = LoadXml(device.Describe(c_offlineStoreId, 94)).document;
    EXPECT_SAME_XML(status.SelectOne(u"//BitEnumeratorList").ToXml(),
                    u"<BitEnumeratorList><BitEnumerator label='##cold' value='1' tooltip='##cold_help' status='ok'/>"
                    u"<BitEnumerator label='##hot' value='2' tooltip='' status='error'/></BitEnumeratorList>");
    // The length counts characters. The store needs only 24 bytes for them, because 32 packed
    // characters of 6 bits are 192 bits.
    EXPECT_EQ(device.Attribute(c_offlineStoreId, 88, u"stringLength"), "32");

    // The descriptions are empty, because parameter 500 is a collection without a value and parameter 600 does not
    // exist.
    for (const auto& [id, expected] :
         {std::pair(500u, ParameterControlType::NoValue), {600u, ParameterControlType::Other}}) {
        // Both cases give the same empty element, so a caller can tell them apart only by `type`.
        EXPECT_SAME_XML(device.service.GetParameterDescription(c_offlineStoreId, id, type), u"<ControlData/>");
        EXPECT_EQ(type, expected);
    }
}

TEST(UIService, MarksOldDeviceValuesAsUnavailable)
{
    Device device;
    EXPECT_EQ(device.Attribute(c_onlineStoreId, 14, u"available"), "0"); // The device has never sent this value.
    Clock::Sleep(std::chrono::seconds(10));
    // The constructor of Device wrote this value 10 seconds ago. An age of exactly 10 seconds is
    // still accepted, and the value becomes unavailable at 11 seconds.
    EXPECT_EQ(device.Attribute(c_onlineStoreId, 19, u"available"), "1");
    Clock::Sleep(std::chrono::seconds(1));
    EXPECT_EQ(device.Attribute(c_onlineStoreId, 19, u"available"), "0");
    // The offline value is just as old, but values of the data set do not expire.
    EXPECT_EQ(device.Attribute(c_offlineStoreId, 19, u"available"), "1");

    // The limit applies at the time of the request: the value, now 11 seconds old, becomes
    // available again without a new value from the device.
    device.service.SetMaxValueAge(11);
    EXPECT_EQ(device.Attribute(c_onlineStoreId, 19, u"available"), "1");
    // A parameter that is marked as unavailable stays so even if its value is recent enough.
    device.online.memory.GetPrimitiveParameter(19).SetAvailable(false);
    EXPECT_EQ(device.Attribute(c_onlineStoreId, 19, u"available"), "0");

    device.online.memory.GetPrimitiveParameter(14).SetRefreshing(true);
    EXPECT_EQ(device.Attribute(c_onlineStoreId, 14, u"refreshing"), "1");

    // Without a builder, the service still answers with valid XML. A view keeps one empty element
    // for the control.
    device.service.SetParameterDescriptionBuilder(nullptr);
    EXPECT_SAME_XML(device.Describe(c_onlineStoreId, 19), u"<ControlData/>");
    EXPECT_SAME_XML(
        device.service.GetViewData(c_onlineStoreId, u"<ListOfControls><Control tag='19'/></ListOfControls>"),
        u"<ViewData preEditActionFlag='0'><ControlData/></ViewData>");
}

TEST(UIService, AcceptsValidValuesAndReportsWhyItRejectsOthers)
{
    Device device;
    // Returns an empty string if the value was accepted, otherwise the error text.
    const auto enter = [&](std::uint32_t id, std::u16string_view text) {
        return ToUtf8(device.service.SetEngineeringValue(c_offlineStoreId, id, text));
    };
    // The value is a valid number, but it lies outside the range of 0 to 5. An empty text is
    // treated as an invalid number, not as a request to clear the value.
    EXPECT_EQ(enter(19, u"9"), "##EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE");
    EXPECT_EQ(enter(19, u"x"), "##EDMERROR_INVALID_NUMBER_FORMAT");
    EXPECT_EQ(enter(19, u""), "##EDMERROR_INVALID_NUMBER_FORMAT");
    EXPECT_EQ(enter(600, u"1"), "##UISERVICE_NONEXISTENT_PARAM");
    // Parameter 500 exists but is a collection and has no value to set, so the message differs
    // from the one for a missing parameter.
    EXPECT_EQ(enter(500, u"1"), "##UISERVICE_UNKNOWN_ERROR");
    EXPECT_EQ(device.Attribute(c_offlineStoreId, 19, u"value"), "3");
    // None of the rejected entries has changed the value or left an entry in the audit trail.
    EXPECT_TRUE(device.audit.cached.empty());

    EXPECT_EQ(enter(19, u"4"), "");
    EXPECT_EQ(device.Attribute(c_offlineStoreId, 19, u"value"), "4");
    // The new value differs from the before image, so it is shown as modified until it is applied.
    EXPECT_EQ(device.Attribute(c_offlineStoreId, 19, u"modified"), "1");
    EXPECT_EQ(device.audit.cached, std::vector<std::string>{"1/19 busyretrycount 3 -> 4"});
}

TEST(UIService, ReturnsTheDataOfAllControlsInAView)
{
    Device device;
    // The list contains a parameter, a method, a name that belongs to neither, and an empty tag.
    // The last two are skipped and do not prevent the data of the others.
    const Text controls = u"<ListOfControls><Control tag='19'/><Control tag='reset_method'/>"
                          u"<Control tag='static_control'/><Control tag=''/></ListOfControls>";
    EXPECT_SAME_XML(device.service.GetViewData(c_offlineStoreId, controls),
                    u"<ViewData preEditActionFlag='0'>" + device.Describe(c_offlineStoreId, 19) +
                        u"<ControlData tag='reset_method' label='##reset_method_Label' name='' "
                        u"tooltip='##reset_method_Help' onlineMethod='1'/></ViewData>");
    // The list is not well-formed XML. The result is an empty element without the flag, not an
    // exception.
    EXPECT_SAME_XML(device.service.GetViewData(c_offlineStoreId, u"<ListOfControls>"), u"<ViewData/>");

    // This string from the device looks like a language key, but must not be translated.
    device.offline.memory.GetPrimitiveParameter(120).GetValueWrapper().SetString(u"{ABC}");
    // The search text has no closing quotation mark, so the test does not depend on what follows
    // the string in the attribute.
    EXPECT_NE(device.service.GetViewData(c_offlineStoreId, u"<ListOfControls><Control tag='120'/></ListOfControls>")
                  .find(u"value=\"{ABC}"),
              Text::npos);

    // Links the parameter to the method with the ID 7, which must run before the value is edited.
    // One such parameter in the view is enough to set the flag to 1.
    device.offline.memory.GetPrimitiveParameter(19).SetPreEditAction(7, &device.operations);
    EXPECT_TRUE(
        device.service.GetViewData(c_offlineStoreId, controls).starts_with(u"<ViewData preEditActionFlag=\"1\">"));
    // The tag "x" is neither a parameter ID nor a known method. It is skipped, and the action of
    // parameter 19 is still executed.
    device.service.ExecutePreEditActions(c_offlineStoreId,
                                         u"<ListOfControls><Control tag='x'/><Control tag='19'/></ListOfControls>");
    device.service.ExecutePreEditActions(
        c_offlineStoreId,
        u"<UILayoutDescription><ApplicationArea><GenericView viewId='4'><FdtNumericControl tag='19'/></GenericView>"
        u"</ApplicationArea></UILayoutDescription>",
        4);
    // The two calls of ExecutePreEditActions have each run the action once. GetViewData only
    // reports it through the flag, otherwise there would be a third entry.
    EXPECT_EQ(device.operations.executed, (std::vector<std::uint32_t>{7, 7}));
}

TEST(ViewBuilder, SkipsOnlyTheControlWithAnInvalidAttribute)
{
    Device device;
    CParameterDescriptionBuilder descriptions;
    CViewBuilder views(&descriptions, &device.operations);
    // "perhaps" is not a valid value for `enabled`, so the first control is left out. The second
    // one must still be returned.
    const Text layout = u"<UILayoutDescription><ApplicationArea><GenericView viewId='4'>"
                        u"<FdtNumericControl tag='14' enabled='perhaps'/><FdtNumericControl tag='19' enabled='0'/>"
                        u"</GenericView></ApplicationArea></UILayoutDescription>";
    const XmlDocument data = LoadXml(views.GetViewData(device.offline.memory, layout, 4)).document;
    ASSERT_EQ(data.Select(u"/ViewData/ControlData").size(), 1u);
    // Parameter 19 can be edited and would be described as enabled. The 0 comes from the layout,
    // which takes precedence here.
    EXPECT_EQ(data.SelectOne(u"/ViewData/ControlData[@tag='19']/@enabled").InnerText(), u"0");
}

TEST(MenuBuilder, CreatesLayoutsFromMenus)
{
    Device device;
    device.service.BeginMenus(u"Onskor.UICtrl", false);
    // Braces around a label mark it as a language key, which is why it appears as "##m1". The menu
    // gets the view ID 50001, the first one that the builder assigns.
    device.service.OpenMenu(u"{m1}", u"", true);
    device.service.AddParameter(19, true, false);
    device.service.CloseMenu();

    // This layout contains the navigation and an empty view 0. The controls of a menu are left out
    // and must be requested separately with the ID of the view.
    EXPECT_SAME_XML(device.service.GetLayoutDescription(device.user, u"Onskor.UICtrl", c_onlineStoreId), uR"(
<UILayoutDescription progId="Onskor.UICtrl">
  <NavigationArea hide="0"><Entry label="##m1" assignedApplicationViewId="50001" tag="RootItem"/></NavigationArea>
  <ApplicationArea enableIconTooltip="1"><GenericView viewId="0" layoutManager="SingleColumnLayout"/></ApplicationArea>
</UILayoutDescription>)");
    // Here the navigation has no entries, and the requested view is added after view 0. It begins
    // with a caption that repeats the label of the menu.
    EXPECT_SAME_XML(device.service.GetViewLayoutDescription(device.user, u"Onskor.UICtrl", c_onlineStoreId, 50001), uR"(
<UILayoutDescription progId="Onskor.UICtrl">
  <NavigationArea hide="0"/>
  <ApplicationArea enableIconTooltip="1">
    <GenericView viewId="0" layoutManager="SingleColumnLayout"/>
    <GenericView viewId="50001" layoutManager="SingleColumnLayout">
      <FdtCaptionControl label="##m1"/><FdtNumericControl tag="19"/>
    </GenericView>
  </ApplicationArea>
</UILayoutDescription>)");
    // The data of a view from a menu comes without the attribute preEditActionFlag, unlike the
    // data for a list of controls.
    EXPECT_SAME_XML(device.service.GetViewData(device.user, u"Onskor.UICtrl", c_onlineStoreId, 50001),
                    u"<ViewData>" + device.Describe(c_onlineStoreId, 19) + u"</ViewData>");

    // The program ID is compared with its case, and no menu has the view ID 50002. Both requests
    // get the same basic layout without a program ID instead of an error.
    for (const auto& [progId, view] : {std::pair(u"onskor.uictrl", 50001u), {u"Onskor.UICtrl", 50002u}})
        EXPECT_SAME_XML(device.service.GetViewLayoutDescription(device.user, progId, c_onlineStoreId, view), uR"(
<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip="1">
  <GenericView viewId="0" layoutManager="SingleColumnLayout"/></ApplicationArea></UILayoutDescription>)");
}

TEST(MenuBuilder, CreatesAControlForEachKindOfMenuEntry)
{
    Device device;
    CMenuBuilder& menus = device.service;
    menus.BeginMenus(u"UI", true);
    menus.OpenMenu(u"{m}", u"Main", true);
    // Covers a number, an enumeration, a bit enumeration, packed text and a date. The collection
    // 500 and the missing parameter 600 have no control of their own and leave no trace in the
    // layout.
    for (const std::uint32_t id : {19u, 14u, 94u, 88u, 90u, 500u, 600u})
        menus.AddParameter(id, true, true);
    // This entry is invisible, so it must not add another control for parameter 19.
    menus.AddParameter(19, false, false);
    menus.AddSeparator(u"", true);
    menus.AddStaticText(u"{note}", true);
    menus.AddImage(u"lamp.svg");
    menus.AddMethodButton(u"reset_method", true);
    // Index 1 of the collection is resolved to parameter 19. This gives the last numeric control
    // in the layout, which has no enabled="0", unlike the first one.
    menus.AddIndexedParameter(500, {{.indexOrParameterId = 1}}, true, true);
    menus.CloseMenu();
    // The format is set after the menu has been closed but still appears in the layout, so a
    // layout must be built from the current state of the parameters when it is requested.
    device.online.memory.GetNumericParameter(19).SetEditFormat(u"%02u");

    EXPECT_SAME_XML(FindView(menus.GetViewLayoutDescription(device.user, u"UI", c_onlineStoreId, 50001), u"50001"), uR"(
<GenericView viewId="50001" layoutManager="SingleColumnLayout">
  <FdtCaptionControl label="##m"/>
  <FdtNumericControl tag="19" enabled="0" editFormat="%02u"/>
  <FdtComboBoxControl tag="14" enabled="0"/>
  <FdtBitEnumeratedControl tag="94"><BitEnumeratorList>
    <BitEnumerator label="##cold" value="1" tooltip="##cold_help" status="ok"/>
    <BitEnumerator label="##hot" value="2" tooltip="" status="ok"/>
  </BitEnumeratorList></FdtBitEnumeratedControl>
  <FdtPackedAsciiControl tag="88" enabled="0"/>
  <FdtDatePickerControl tag="90" enabled="0"/>
  <FdtCaptionControl label=""/>
  <FdtStaticTextControl label="##note"/>
  <FdtImageControl imagePath="lamp.svg"/>
  <FdtButtonControl tag="reset_method"/>
  <FdtNumericControl tag="19" editFormat="%02u"/>
</GenericView>)");

    // The visibility is also evaluated with each request. Hiding parameter 19 removes both of its
    // controls, including the one that was added through the collection.
    device.operations.method.SetVisible(false);
    device.online.memory.GetPrimitiveParameter(19).SetVisible(false);
    const Text view = FindView(menus.GetViewLayoutDescription(device.user, u"UI", c_onlineStoreId, 50001), u"50001");
    EXPECT_EQ(view.find(u"FdtButtonControl"), Text::npos);
    EXPECT_EQ(view.find(u"FdtNumericControl"), Text::npos);

    EXPECT_EQ(menus.FindMenuItem(c_observer, u"UI", u"Main")->FindEntry(94)->parameterId, 94u);
    // An unknown menu ID gives a null pointer, so callers have to check the result before they use
    // it.
    EXPECT_EQ(menus.FindMenuItem(c_observer, u"UI", u"Other"), nullptr);
    Text message;
    EXPECT_TRUE(
        menus.CreateMenuUpdater(c_onlineStoreId)->Update(*menus.GetPrimitiveParameter(c_onlineStoreId, 19), message));
    // The collection exists, but it is not a primitive parameter, so the result is null.
    EXPECT_EQ(menus.GetPrimitiveParameter(c_onlineStoreId, 500), nullptr);
}

TEST(MenuBuilder, ShowsMenusOnlyToTheirUserLevels)
{
    Device device;
    CMenuBuilder& menus = device.service;
    menus.BeginMenus(u"UI", false);
    menus.OpenMenu(u"all", u"", true);     // View 50001
    menus.OpenMenu(u"planner", u"", true); // View 50002
    // Applies to the menu opened last, "planner", and not to "below", which is opened later inside
    // it.
    menus.SetUserLevels(c_planningEngineer);
    menus.OpenMenu(u"below", u"", true); // View 50003
    menus.CloseMenu();
    menus.CloseMenu();
    menus.OpenMenu(u"hidden", u"", false); // View 50004
    menus.CloseMenu();
    menus.CloseMenu();
    menus.OpenMenu(u"never closed", u"", true); // View 50005

    // The navigation contains only "all". The menus inside it are not listed, and "never closed"
    // is missing because a menu takes effect only when it is closed.
    const Text layout = menus.GetLayoutDescription(device.user, u"UI", c_onlineStoreId);
    EXPECT_SAME_XML(LoadXml(layout).document.SelectOne(u"//NavigationArea").ToXml(),
                    u"<NavigationArea hide='0'><Entry label='all' assignedApplicationViewId='50001' tag='RootItem'/>"
                    u"</NavigationArea>");
    // A menu without an ID is found as "MenuItem" and its view ID, for example "MenuItem50003". An
    // observer does not find "planner", but finds "below", because the restriction is not
    // inherited. The invisible menu 50004 is found, the unclosed menu 50005 is not.
    for (const auto& [id, isFound] : {std::pair(50002u, false), {50003u, true}, {50004u, true}, {50005u, false}})
        EXPECT_EQ(menus.FindMenuItem(c_observer, u"UI", u"MenuItem" + NumberToText(id)) != nullptr, isFound) << id;
}

TEST(UIService, ReadsLayoutsFromAFile)
{
    // Collects the error messages, so the test can check that a missing file is reported and a
    // readable one is not.
    struct : NotificationStandIn
    {
        void SignalError(std::u16string_view message) override { errors.push_back(ToUtf8(message)); }
        std::vector<std::string> errors;
    } dtm;
    Device device;
    const std::filesystem::path file = Settings::HomeFolder() / "layouts.xml";
    // The temporary object is destroyed at the end of this statement, before the service is
    // created that reads the file. The second layout has no program ID and serves programs without
    // a layout of their own.
    FileAppender(file, true)
        .Write(u"<Layouts><UILayoutDescription progId='A' a='{key}'/><UILayoutDescription b='1'/></Layouts>");

    CUIService service(device.parameters, device.offline.services, device.audit, nullptr, file, dtm);
    EXPECT_SAME_XML(service.GetLayoutDescription(device.user, u"A", c_offlineStoreId),
                    u"<UILayoutDescription progId='A' a='##key'/>");
    // The quotation marks belong to the ID. Inserted into an XPath condition without special
    // treatment, they would make it true for every layout, and the one of program A could be
    // returned. Here no ID matches, so the general layout is used.
    EXPECT_SAME_XML(service.GetLayoutDescription(device.user, u"B' or '1'='1", c_offlineStoreId),
                    u"<UILayoutDescription b='1'/>");
    EXPECT_TRUE(dtm.errors.empty());

    // A missing file does not prevent the construction of the service. It is reported once, and
    // requests get an empty layout.
    CUIService without(device.parameters, device.offline.services, device.audit, nullptr, "/missing.xml", dtm);
    EXPECT_SAME_XML(without.GetLayoutDescription(device.user, u"A", c_offlineStoreId), u"<UILayoutDescription/>");
    EXPECT_EQ(dtm.errors.size(), 1u);
}

// One thread reads online values while another reads offline values. The values must not be mixed up.
TEST(MenuBuilder, CanBeUsedByTwoThreadsAtOnce)
{
    Device device;
    // The view IDs continue across programs: the menu for "online" gets 50001 and the one for
    // "offline" gets 50002.
    for (const char16_t* progId : {u"online", u"offline"}) {
        device.service.BeginMenus(progId, false);
        device.service.OpenMenu(u"m", u"", true);
        device.service.AddParameter(19, true, false);
        device.service.CloseMenu();
    }
    // The value must differ between the stores, otherwise a mix-up would go unnoticed. The online
    // store keeps the 3.
    device.offline.memory.WriteParameterData(19, std::array<std::uint8_t, 1>{5});
    const auto requestView = [&](std::u16string_view progId, std::uint32_t store, std::uint32_t view,
                                 std::u16string_view value) {
        // Many repetitions make it likely that the requests of the two threads overlap.
        for (int round = 0; round < 200; ++round)
            EXPECT_NE(device.service.GetViewData(device.user, progId, store, view).find(value), Text::npos);
    };
    // The space before `value` makes sure that the text matches the whole attribute name and not
    // the end of a longer one.
    Thread other([&] { requestView(u"online", c_onlineStoreId, 50001, u" value=\"3\""); });
    requestView(u"offline", c_offlineStoreId, 50002, u" value=\"5\"");
    // The thread uses the local variables by reference, so it must have ended before they are
    // destroyed.
    other.Join();
}
