/*
 * Builds the menus of the multiplexer on top of an online parameter store and compares the XML
 * that describes them with fixed expectations. The parameters are created first, then the menu
 * builder receives them and the menu initializer fills it. After that, the test asks for the
 * navigation tree of the online and offline controls and for the controls within single views.
 */
#include "DtmSpecific/MenuInitializer.h"

#include "DeviceModel/dataset/AuditService.h"
#include "DeviceModel/descriptions/MenuBuilder.h"
#include "DeviceModel/parameters/HARTParameterInitializer.h"
#include "DeviceModel/parameters/Parameters.h"
#include "DtmSpecific/ParameterInitializer.h"
#include "fdt/UserInterfaces.h"
#include "framework/frame/UserInfo.h"
#include "platform/Numbers.h"
#include "tests/DeviceModel/TestParameterStore.h"
#include "tests/framework/SameXml.h"
#include "tests/framework/StandIns.h"

TEST(Menus, ShowTheParametersOfTheMultiplexer)
{
    TestParameterStore online(u"OnlineParameters", true);
    CHARTParameterInitializer(
        [](IVirtualMemory& memory, ICommonServices* services, IOperations* operations) {
            CParameterInitializer(memory, services, operations).Initialize();
        },
        online.memory, &online.services, nullptr)
        .Initialize();
    CParameters parameters;
    parameters.AddVirtualMemory(online.memory, 2);
    NotificationStandIn dtm;
    CAuditService audit(online.services, dtm);
    CMenuBuilder menus(parameters, online.services, audit, nullptr);
    CMenuInitializer(menus).Initialize();

    const CUserInfo observer;
    // Compares only the navigation area, so changes elsewhere in the layout document do not affect
    // these checks.
    const auto layout = [&](std::u16string_view progId) {
        return LoadXml(menus.GetLayoutDescription(observer, progId, 2)).document.SelectOne(u"//NavigationArea").ToXml();
    };
    // The view ids follow the order of the entries, with children before the next sibling: 50003,
    // its child 50004, then 50005. The offline menu continues with 50007. A menu inserted in
    // between shifts the later ids, including those that are passed to `controls` below.
    EXPECT_SAME_XML(layout(c_onlineControlProgId), uR"(
<NavigationArea hide="0">
  <Entry label="##online_par_menu" assignedApplicationViewId="50001" tag="RootItem">
    <Entry label="##dev_data_menu" assignedApplicationViewId="50002"/>
    <Entry label="##conn_settings_menu" assignedApplicationViewId="50003">
      <Entry label="##more_conn_settings_menu" assignedApplicationViewId="50004"/>
    </Entry>
    <Entry label="##command_48_menu" assignedApplicationViewId="50005"/>
    <Entry label="##hart_port_menu" assignedApplicationViewId="50006"/>
  </Entry>
</NavigationArea>)");
    EXPECT_SAME_XML(layout(c_offlineControlProgId),
                    u"<NavigationArea hide='0'><Entry label='##offline_par_menu' assignedApplicationViewId='50007' "
                    u"tag='RootItem'/></NavigationArea>");

    const auto controls = [&](std::u16string_view view) {
        const XmlDocument document = LoadXml(menus.GetViewLayoutDescription(observer, c_onlineControlProgId, 2,
                                                                            ParseNumber<std::uint32_t>(view)))
                                         .document;
        // Lists the controls in document order as name and tag. The first three characters of the
        // element name are dropped. A control without a tag leaves the space before the comma, as
        // in "CaptionControl , ".
        std::string text;
        for (const XmlNode& control : document.Select(u"//GenericView[@viewId={}]/*", {view}))
            text +=
                ToUtf8(control.Name()).substr(3) + " " + ToUtf8(control.AttributeValue(u"tag").value_or(u"")) + ", ";
        return text;
    };
    EXPECT_EQ(controls(u"50003"), "CaptionControl , ComboBoxControl 14, ComboBoxControl 18, ComboBoxControl 15, "
                                  "ComboBoxControl 16, NumericControl 19, NumericControl 20, ");

    // Parameter 120 (the long tag) is hidden by default, because some models do not have one.
    EXPECT_EQ(controls(u"50002").find(" 120,"), std::string::npos);
    // The same menu builder must show the change in its next description, without a second
    // initialization.
    online.memory.GetPrimitiveParameter(120).SetVisible(true);
    EXPECT_NE(controls(u"50002").find(" 2, TextControl 120, "), std::string::npos);
}
