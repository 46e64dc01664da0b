/*
 * Collects the menus of each user interface in a tree and writes them as layout XML. BeginMenus
 * creates a tree and makes its root the current menu; the Add functions append to the current
 * menu, while OpenMenu and CloseMenu move it down and up. GetLayoutDescription writes the
 * navigation, in which each entry carries a menu id. GetViewLayoutDescription takes such an id and
 * writes the controls of that menu. Both consider the levels of the user.
 */
#include "DeviceModel/descriptions/MenuBuilder.h"

#include "DeviceModel/BrandingManager.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/descriptions/MenuUpdater.h"
#include "DeviceModel/methods/IMethod.h"
#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/parameters/BitEnumParameter.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/UILayoutBuilder.h"
#include "framework/frame/UserInfo.h"
#include "platform/Files.h"
#include "platform/Format.h"
#include "platform/Numbers.h"

#include <algorithm>

namespace {

// The id of the root of every tree. CloseMenu and WriteNavigation use it to recognize top-level
// menus, so no opened menu may get this id.
constexpr std::uint32_t c_rootMenu = 49999;

// Serves both as the template that is filled in and as the result if there is nothing to show. The
// code below selects its two area elements by name.
constexpr std::u16string_view c_emptyLayout =
    u"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip='1'>\t"
    u"<GenericView viewId='0' layoutManager='SingleColumnLayout'/></ApplicationArea></UILayoutDescription>";

std::uint32_t GetLevelsOfUser(const CUserInfo& user)
{
    // Zero shares no level with any menu. A user whose level is not listed here therefore sees no
    // menus, unless one of the two checks below adds a level.
    std::uint32_t levels = 0;
    switch (user.GetUserLevel()) {
    case FdtUserLevel::Observer:
        levels = c_observer;
        break;
    case FdtUserLevel::Operator:
        levels = c_operator;
        break;
    case FdtUserLevel::Maintenance:
        levels = c_maintenance;
        break;
    case FdtUserLevel::PlanningEngineer:
        levels = c_planningEngineer;
        break;
    default:
        break;
    }
    try {
        if (user.IsAdministrator()) levels |= c_administrator;
        if (user.IsOEMService()) levels |= c_oemService;
    } catch (const CBaseException&) {
        // The frame application has not identified the user yet, so hide the menus for administrators and OEM service
        // users.
    }
    return levels;
}

// One common level is enough. A menu for maintenance and planning engineers is hidden from an
// operator, but visible to a maintenance user who is also an administrator. A menu without levels
// is hidden from everyone, which is why SetDefaultUserLevels exists.
bool IsMenuVisible(const IMenuItem& menu, std::uint32_t userLevels) { return (menu.GetUserLevels() & userLevels) != 0; }

// Makes `menu` and its submenus visible to all users. Menus that have user levels are not changed.
void SetDefaultUserLevels(IMenuItem& menu)
{
    // Zero means that no levels were set. Submenus do not inherit the levels of their parent; each
    // one without levels gets all users.
    if (menu.GetUserLevels() == 0) menu.AddUserLevels(c_allUsers);
    for (std::uint32_t index = 0; IMenuItem* child = menu.GetChildMenu(index); ++index)
        SetDefaultUserLevels(*child);
}

// Returns null if menu `id` does not exist, or if the user may not see the menu.
IMenuItem* FindMenu(IMenuItem& menu, std::uint32_t id, std::uint32_t userLevels)
{
    if (menu.GetID() == id && IsMenuVisible(menu, userLevels)) return &menu;
    // A hidden menu can contain a visible submenu, so search all menus.
    for (std::uint32_t index = 0; IMenuItem* child = menu.GetChildMenu(index); ++index)
        if (IMenuItem* found = FindMenu(*child, id, userLevels)) return found;
    return nullptr;
}

XmlNode Append(const XmlNode& parent, std::u16string_view element)
{
    return parent.Append(XmlNode::CreateElement(element));
}

void WriteNavigation(const XmlNode& parent, const IMenuItem& menu, std::uint32_t userLevels)
{
    for (std::uint32_t index = 0; const IMenuItem* child = menu.GetChildMenu(index); ++index) {
        // This skips the submenus too, so a visible submenu of a hidden menu gets no navigation
        // entry, although FindMenu can still find it.
        if (!child->GetInclude() || !IsMenuVisible(*child, userLevels)) continue;
        const XmlNode entry = Append(parent, u"Entry");
        entry.SetAttribute(u"label", child->GetText());
        entry.SetAttribute(u"assignedApplicationViewId", NumberToText(child->GetID()));
        // The root itself is not written. Its direct children become the top entries and get this
        // tag.
        if (menu.GetID() == c_rootMenu) entry.SetAttribute(u"tag", u"RootItem");
        WriteNavigation(entry, *child, userLevels);
    }
}

// Returns an empty string if no control can show the parameter.
std::u16string_view GetControlName(const CPrimitiveParameter& parameter)
{
    switch (GetValueFamily(parameter.GetDataType())) {
    case ValueFamily::Unsigned:
    case ValueFamily::Signed:
    case ValueFamily::Real:
        return u"FdtNumericControl";
    case ValueFamily::Index:
    case ValueFamily::Enumeration:
        return u"FdtComboBoxControl";
    // The cast is to a reference, so it throws std::bad_cast if a parameter of this family is not
    // a CBitEnumParameter. GetViewLayoutDescription catches this and returns the empty layout.
    case ValueFamily::BitEnumeration:
        // There is no built-in FdtLEDControl. The parameter is hidden unless an ICustomFdtControlFactory creates this
        // control.
        return dynamic_cast<const CBitEnumParameter&>(parameter).GetControlType() == BitControlType::Leds
                   ? u"FdtLEDControl"
                   : u"FdtBitEnumeratedControl";
    case ValueFamily::String:
        return parameter.GetDataType() == ValueType::EPackedAscii ? u"FdtPackedAsciiControl" : u"FdtTextControl";
    case ValueFamily::Time:
    case ValueFamily::Fieldbus:
        return u"FdtTextControl";
    case ValueFamily::Date:
        return u"FdtDatePickerControl";
    case ValueFamily::Other:
        break;
    }
    return {};
}

void WriteBitList(const XmlNode& control, const CBitEnumParameter& parameter)
{
    // Turns a name such as ALARM into the key {ALARM}, which TranslateAttributeValues replaces
    // later. An empty name stays empty instead of becoming the key {}.
    const auto key = [](const Text& name) { return name.empty() ? Text() : u"{" + name + u"}"; };
    // Created before the loop, so a parameter without possible values still gets an empty list.
    Append(control, u"BitEnumeratorList");
    for (std::uint32_t index = 0; index < parameter.GetPossibleValueCount(); ++index) {
        const std::uint32_t value = parameter.GetValueAtIndex(index);
        CUILayoutBuilder::AddBitEnumeratorList(control, key(parameter.GetLabelForValue(value)), value,
                                               key(parameter.GetHelpForValue(value)), u"ok");
    }
}

void WriteParameterControl(const XmlNode& view, CParameterBase* found, bool isReadOnly)
{
    // The cast gives null both for a missing parameter and for one that is not primitive. Such
    // entries are left out of the view without an error.
    auto* parameter = dynamic_cast<CPrimitiveParameter*>(found);
    if (!parameter || !parameter->IsVisible()) return;
    const std::u16string_view element = GetControlName(*parameter);
    // Check this before appending, because an element cannot be created without a name.
    if (element.empty()) return;

    const XmlNode control = Append(view, element);
    control.SetAttribute(u"tag", NumberToText(parameter->GetID()));
    if (const auto* bits = dynamic_cast<const CBitEnumParameter*>(parameter)) return WriteBitList(control, *bits);
    if (isReadOnly) control.SetAttribute(u"enabled", u"0");
    // Only numeric controls get an edit format, and an empty format writes no attribute.
    if (auto* number = dynamic_cast<CNumericParameter*>(parameter); number && element == u"FdtNumericControl")
        if (const Text& format = number->GetOptions().GetEditFormat(); !format.empty())
            control.SetAttribute(u"editFormat", format);
}

} // namespace

Text CMenuBuilder::GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId)
{
    m_parameters.GetVirtualMemory(storeId); // Throws if the store does not exist.
    const XmlDocument document = LoadXml(c_emptyLayout).document;
    // For an unknown `progId`, the result is the empty layout without a `progId` attribute.
    if (const MenuTree* tree = FindMenuTree(progId)) {
        const XmlNode navigation = document.SelectOne(u"//NavigationArea");
        document.RootElement().SetAttribute(u"progId", tree->progId);
        navigation.SetAttribute(u"hide", tree->hidesNavigation ? u"1" : u"0");
        WriteNavigation(navigation, *tree->root, GetLevelsOfUser(user));
    }
    // Translate last, when all labels are in the document, because menu titles can contain keys.
    TranslateAttributeValues(document);
    return document.ToXml();
}

Text CMenuBuilder::GetViewLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                                            std::uint32_t viewId)
{
    // This stays outside the try block, so that an invalid store reaches the caller as an
    // exception. Errors while writing the view are logged instead and give the empty layout.
    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(storeId);
    const MenuTree* tree = FindMenuTree(progId);
    // Null stands for an unknown user interface, an unknown view and a menu that the user may not
    // see. The caller gets the same empty layout for all three.
    const IMenuItem* menu = tree ? FindMenu(*tree->root, viewId, GetLevelsOfUser(user)) : nullptr;
    if (!menu) return Text(c_emptyLayout);
    try {
        const XmlDocument document = LoadXml(c_emptyLayout).document;
        document.RootElement().SetAttribute(u"progId", tree->progId);
        document.SelectOne(u"//NavigationArea").SetAttribute(u"hide", tree->hidesNavigation ? u"1" : u"0");
        WriteViewLayout(document.SelectOne(u"//ApplicationArea"), *menu, memory);
        TranslateAttributeValues(document);
        return document.ToXml();
    } catch (...) {
        LogException({});
        // Discards the partly written document, so the caller never receives half a view.
        return Text(c_emptyLayout);
    }
}

void CMenuBuilder::WriteViewLayout(const XmlNode& area, const IMenuItem& menu, const IVirtualMemory& store) const
{
    // The view with id 0 from the template stays in the document; this one is added after it.
    const XmlNode view = Append(area, u"GenericView");
    view.SetAttribute(u"viewId", NumberToText(menu.GetID()));
    view.SetAttribute(u"layoutManager", u"SingleColumnLayout");
    Append(view, u"FdtCaptionControl").SetAttribute(u"label", menu.GetText());

    // A menu without entries shows the picture of the device, provided that a branding manager is
    // set.
    if (menu.GetEntryCount() == 0 && m_brandingManager)
        Append(view, u"FdtImageControl")
            .SetAttribute(u"imagePath", Files::ToText(m_brandingManager->GetLargeDevicePicturePath({})));
    // Hidden entries stay in the menu and are skipped only when the view is written.
    for (std::uint32_t index = 0; const MenuEntry* entry = menu.GetEntry(index); ++index)
        if (entry->isShown) WriteMenuEntry(view, *entry, store);
}

void CMenuBuilder::WriteMenuEntry(const XmlNode& view, const MenuEntry& entry, const IVirtualMemory& store) const
{
    switch (entry.kind) {
    case MenuEntryKind::Parameter:
        // The entry holds only the id. The parameter is looked up in the store of the current
        // call, so one menu tree serves all stores.
        return WriteParameterControl(view, store.GetParameter(entry.parameterId), entry.isReadOnly);
    case MenuEntryKind::IndexedParameter:
        return WriteParameterControl(view, ResolveIndexedParameter(store, entry.parameterId, entry.indexPath), false);
    case MenuEntryKind::MethodButton: {
        // Without a method runner, or if the method is unknown or invisible, the button is left
        // out.
        const IMethod* method = m_methodRunner ? m_methodRunner->GetMethodByName(entry.text) : nullptr;
        if (method && method->GetVisible()) Append(view, u"FdtButtonControl").SetAttribute(u"tag", entry.text);
        return;
    }
    case MenuEntryKind::Separator:
        return Append(view, u"FdtCaptionControl").SetAttribute(u"label", entry.text);
    case MenuEntryKind::StaticText:
        return Append(view, u"FdtStaticTextControl").SetAttribute(u"label", entry.text);
    case MenuEntryKind::Image:
        return Append(view, u"FdtImageControl").SetAttribute(u"imagePath", entry.text);
    }
}

void CMenuBuilder::BeginMenus(Text progId, bool hidesNavigation)
{
    // The null parent marks the top of the tree and stops CloseMenu there.
    auto root = std::make_unique<CMenuItemBase>(nullptr, c_rootMenu, Text(), true);
    // CloseMenu applies default levels only to opened menus, so the root needs its levels here.
    root->AddUserLevels(c_allUsers);
    // Take the pointer before `root` is moved away. The menu itself stays at the same address, so
    // the pointer remains valid.
    m_currentMenu = root.get();
    m_menuTrees.push_back({std::move(progId), hidesNavigation, std::move(root)});
}

void CMenuBuilder::AddParameter(std::uint32_t parameterId, bool isShown, bool isReadOnly)
{
    m_currentMenu->AddEntry(
        {.kind = MenuEntryKind::Parameter, .parameterId = parameterId, .isShown = isShown, .isReadOnly = isReadOnly});
}

void CMenuBuilder::AddMethodButton(Text methodName, bool isShown)
{
    m_currentMenu->AddEntry({.kind = MenuEntryKind::MethodButton, .text = std::move(methodName), .isShown = isShown});
}

void CMenuBuilder::AddSeparator(Text caption, bool isShown)
{
    m_currentMenu->AddEntry({.kind = MenuEntryKind::Separator, .text = std::move(caption), .isShown = isShown});
}

void CMenuBuilder::AddStaticText(Text text, bool isShown)
{
    m_currentMenu->AddEntry({.kind = MenuEntryKind::StaticText, .text = std::move(text), .isShown = isShown});
}

void CMenuBuilder::AddIndexedParameter(std::uint32_t parameterId, std::vector<IndexReference> indexPath, bool isShown,
                                       bool isReadOnly)
{
    m_currentMenu->AddEntry({.kind = MenuEntryKind::IndexedParameter,
                             .parameterId = parameterId,
                             .isShown = isShown,
                             .isReadOnly = isReadOnly,
                             .indexPath = std::move(indexPath)});
}

void CMenuBuilder::AddImage(Text path)
{
    // `isShown` is not set here, so the default in MenuEntry decides whether the image appears.
    m_currentMenu->AddEntry({.kind = MenuEntryKind::Image, .text = std::move(path)});
}

void CMenuBuilder::OpenMenu(Text title, Text name, bool isInNavigation)
{
    // BeginMenus does not reset the counter, so menus of different user interfaces get different
    // ids. FindMenuItem needs this, because it searches for a menu by the id behind its name.
    const std::uint32_t id = ++m_lastMenuId;
    // The parent is the menu that is still current, so `m_currentMenu` may change only after the
    // new menu has been created and attached.
    auto menu = std::make_unique<CMenuItemBase>(m_currentMenu, id, std::move(title), isInNavigation);
    IMenuItem* opened = menu.get();
    m_currentMenu->AddChildMenu(std::move(menu));
    m_currentMenu = opened;
    // A menu without a name is registered under its id, for example as MenuItem7 for id 7.
    m_services.GetNameLookup().RegisterName(id, name.empty() ? Format(u"MenuItem%d", id) : name);
}

void CMenuBuilder::CloseMenu()
{
    IMenuItem* parent = m_currentMenu->GetParent();
    if (!parent) return; // CloseMenu was called more often than OpenMenu.
    // Wait until a top-level menu closes, because its submenus and their levels are then complete.
    // If A contains B, closing B changes no levels; closing A sets the defaults for both. If A is
    // never closed, menus without levels stay at zero and remain hidden.
    if (parent->GetID() == c_rootMenu) SetDefaultUserLevels(*m_currentMenu);
    m_currentMenu = parent;
}

IMenuItem* CMenuBuilder::FindMenuItem(std::uint32_t userLevels, std::u16string_view progId,
                                      std::u16string_view menuName) const
{
    const MenuTree* tree = FindMenuTree(progId);
    const INameLookup& names = m_services.GetNameLookup();
    // A name can also belong to something outside this tree, such as a menu of another user
    // interface. FindMenu then finds no menu with that id and returns null.
    return tree && names.HasName(menuName) ? FindMenu(*tree->root, names.GetIDForName(menuName), userLevels) : nullptr;
}

CPrimitiveParameter* CMenuBuilder::GetPrimitiveParameter(std::uint32_t storeId, std::uint32_t parameterId) const
{
    // Returns null if the parameter is not primitive, but throws if the store does not exist.
    return dynamic_cast<CPrimitiveParameter*>(m_parameters.GetVirtualMemory(storeId).GetParameter(parameterId));
}

std::unique_ptr<CMenuUpdater> CMenuBuilder::CreateMenuUpdater(std::uint32_t storeId)
{
    return std::make_unique<CMenuUpdater>(&m_parameters.GetVirtualMemory(storeId), 0, *this);
}

const CMenuBuilder::MenuTree* CMenuBuilder::FindMenuTree(std::u16string_view progId) const
{
    // The comparison is exact and the first match wins, so a second tree with the same `progId`
    // would never be found. The result points into `m_menuTrees`, so use it only within the
    // current call.
    const auto found = std::ranges::find(m_menuTrees, progId, &MenuTree::progId);
    return found != m_menuTrees.end() ? &*found : nullptr;
}
