/*
 * Shows the state of the DTM in a row of panes, each with an icon label and a text label, and a
 * message at the right end. States arrive through the setters, either directly or from UpdateUI(),
 * which first parses a notification. A setter picks ids for icon, text and tooltip, often from a
 * constant table, and ShowInPane() turns them into pictures and strings. The strings are fetched
 * at that moment, so set the text provider before the first state.
 */
#include "ui/framework/StatusArea.h"

#include "common/Conversions.h"
#include "fdt/DtmNotification.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/QtText.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/TextProvider.h"

#include <QLabel>

#include <algorithm>
#include <span>

namespace {

// The panes, from left to right.
enum PaneIndex : std::size_t
{
    // The values index m_panes, so their order must match the order in which the constructor adds
    // the panes.
    Connection,
    Communicating,
    Lock,
    DataSetPane,
    ModifiedInDevice,
    DirectMode,
    DevicePane,
    Unused,
    Message
};

// Must be negative, because 0 is a valid text id ("Connected").
constexpr int c_noId = -1;

// The icon, text and tooltip that a status bar pane shows for a given state.
struct PaneContent
{
    // Unique only within one table: Connected and Default are both 0.
    int value;
    int icon = c_noId;
    int text = c_noId;
    int tip = c_noId;
};
constexpr PaneContent c_connectionContents[] = {
    {.value = CStatusArea::Connected, .icon = 5, .text = 0},
    {.value = CStatusArea::GoingOnline, .icon = 4},
    {.value = CStatusArea::GoingOffline, .icon = 3},
    {.value = CStatusArea::Aborted, .icon = 1},
};
// Kept out of the table because it is also the fallback: an unknown connection state is shown as
// disconnected.
constexpr PaneContent c_disconnected{.value = CStatusArea::Disconnected, .icon = 2, .text = 1};
// These entries have no text, because the pane is 24 pixels wide, which leaves its text label a
// width of 24 - 24 = 0. The tooltip describes the state instead.
constexpr PaneContent c_dataSetContents[] = {
    {.value = CStatusArea::ValidModified, .icon = 31, .tip = 3},
    {.value = CStatusArea::InvalidModified, .icon = 30, .tip = 4},
    {.value = CStatusArea::AllDataLoaded, .tip = 5},
};
constexpr PaneContent c_defaultDataSet{.value = CStatusArea::Default, .tip = 6};
constexpr PaneContent c_lockContents[] = {
    {.value = CStatusArea::DataSetUnlocked, .icon = 6, .text = 8},
    {.value = CStatusArea::DataSetLocked, .icon = 7, .text = 9},
    {.value = CStatusArea::DeviceUnlocked, .icon = 8, .text = 10},
    {.value = CStatusArea::DeviceLocked, .icon = 9, .text = 11},
};
constexpr PaneContent c_deviceContents[] = {
    {.value = CStatusArea::Failure, .icon = 12, .tip = 13},
    {.value = CStatusArea::FunctionalCheck, .icon = 13, .tip = 14},
    {.value = CStatusArea::OffSpecification, .icon = 35, .tip = 15},
    {.value = CStatusArea::MaintenanceRequired, .icon = 11, .tip = 16},
    {.value = CStatusArea::Good, .icon = 36, .tip = 17},
};
constexpr PaneContent c_empty{.value = 0};

// Returns a reference to an element of `contents` or to `other`, so both must outlive the result.
// If `other` is omitted, an unknown value clears the pane, because all ids in c_empty are -1.
const PaneContent& FindContent(std::span<const PaneContent> contents, int value, const PaneContent& other = c_empty)
{
    const auto found = std::ranges::find(contents, value, &PaneContent::value);
    return found == contents.end() ? other : *found;
}

} // namespace

CStatusArea::CStatusArea()
{
    // One width for each pane from Connection to Unused. Their left edges are 0, 122, 148, 290,
    // 316, 342, 368 and 394, so the loop ends with `left` at 420.
    constexpr int c_widths[] = {120, 24, 140, 24, 24, 24, 24, 24}, c_gap = 2;
    const auto addPane = [this](int left, int width) {
        m_panes.push_back({CreatePlainTextLabel(this), CreatePlainTextLabel(this)});
        m_panes.back().icon->setGeometry(left + 4, 3, 16, 16);
        m_panes.back().text->setGeometry(left + 24, 0, width - 24, GetHeight());
    };
    int left = 0;
    for (const int width : c_widths) {
        addPane(left, width);
        left += width + c_gap;
    }
    // The message pane has no icon, so move its text 20 pixels to the left, where the icon would be. The width of 24 is
    // only a placeholder: resizeEvent() sets the real width.
    addPane(left - 20, 24);
}

void CStatusArea::resizeEvent(QResizeEvent*)
{
    QLabel& message = *m_panes[Message].text;
    // The message starts at x = 424. A status bar of 800 pixels leaves 376 for it, and one
    // narrower than 424 gives 0 instead of a negative width.
    message.resize(std::max(0, width() - message.x()), GetHeight());
}

Text CStatusArea::GetTextById(int id) const { return m_texts && id >= 0 ? m_texts->GetTextById(id) : Text(); }

void CStatusArea::ShowInPane(std::size_t pane, int iconId, int textId, int tipId)
{
    const QIcon icon = iconId < 0 ? QIcon() : CSharedIcons::GetIcon(iconId);
    // An empty QIcon yields a null pixmap, which clears the label, so the icon of the previous
    // state does not remain.
    m_panes[pane].icon->setPixmap(icon.pixmap(QSize(16, 16), devicePixelRatio()));
    SetToolTip(*m_panes[pane].icon, GetTextById(tipId));
    m_panes[pane].text->setText(ToQt(GetTextById(textId)));
}

void CStatusArea::SetMessageText(std::u16string_view text) { m_panes[Message].text->setText(ToQt(text)); }

void CStatusArea::SetConnectionState(int state)
{
    const PaneContent& content = FindContent(c_connectionContents, state, c_disconnected);
    ShowInPane(Connection, content.icon, content.text, content.tip);
}

void CStatusArea::SetDataSetState(int state)
{
    const PaneContent& content = FindContent(c_dataSetContents, state, c_defaultDataSet);
    ShowInPane(DataSetPane, content.icon, content.text, content.tip);
}

void CStatusArea::SetLockState(int state)
{
    const PaneContent& content = FindContent(c_lockContents, state);
    ShowInPane(Lock, content.icon, content.text, content.tip);
}

void CStatusArea::SetDeviceStatus(int status)
{
    const PaneContent& content = FindContent(c_deviceContents, status);
    ShowInPane(DevicePane, content.icon, content.text, content.tip);
}

void CStatusArea::ShowOrClearPane(std::size_t pane, bool isShown, int iconId, int tipId)
{
    ShowInPane(pane, isShown ? iconId : c_noId, c_noId, isShown ? tipId : c_noId);
}

void CStatusArea::SetCommunicating(bool on) { ShowOrClearPane(Communicating, on, 16, 7); }
void CStatusArea::SetModifiedInDevice(bool on) { ShowOrClearPane(ModifiedInDevice, on, 37, 25); }
void CStatusArea::SetDirectMode(bool on) { ShowOrClearPane(DirectMode, on, 15, 26); }

void CStatusArea::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    if (notificationCode != DtmNotification::DtmInfoChanged) return;
    const DtmInfo info = ParseDtmInfo(notificationText);
    // A notification may carry only some of the attributes. An empty one leaves its pane
    // unchanged.
    if (!info.connectionState.empty()) SetConnectionState(ParseConnectionState(info.connectionState));
    if (!info.dataSetState.empty()) SetDataSetState(ParseDataSetState(info.dataSetState));
    if (info.isCommunicating) SetCommunicating(*info.isCommunicating);
    if (!info.modifiedInDevice.empty()) SetModifiedInDevice(CConversions::to_bool(info.modifiedInDevice));
}

int CStatusArea::ParseConnectionState(std::u16string_view attribute)
{
    // The comparison is case-sensitive: "online" would become Disconnected.
    if (attribute == u"Online") return Connected;
    if (attribute == u"GoingOnline") return GoingOnline;
    if (attribute == u"GoingOffline") return GoingOffline;
    return attribute == u"Aborted" ? Aborted : Disconnected;
}

int CStatusArea::ParseDataSetState(std::u16string_view attribute)
{
    if (attribute == u"validModified") return ValidModified;
    if (attribute == u"invalidModified") return InvalidModified;
    return attribute == u"allDataLoaded" ? AllDataLoaded : Default;
}
