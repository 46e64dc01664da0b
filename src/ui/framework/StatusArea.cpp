#include "ui/framework/StatusArea.h"

#include "common/Conversions.h"
#include "platform/Xml.h"
#include "ui/framework/QtText.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/TextProvider.h"

#include <QLabel>

CStatusArea::CStatusArea()
{
    constexpr int c_widths[] = {120, 24, 140, 24, 24, 24, 24, 24, 300}, c_gap = 2;
    int left = 0;
    for (const int width : c_widths) {
        const Pane pane{MakeLabel(this), MakeLabel(this)};
        pane.icon->setGeometry(left + 4, 3, 16, 16);
        pane.text->setGeometry(left + 24, 0, width - 24, 22);
        m_panes.push_back(pane);
        left += width + c_gap;
    }
}

Text CStatusArea::TextById(int id) const { return m_texts && id >= 0 ? m_texts->GetTextById(id) : Text(); }

void CStatusArea::Show(std::size_t pane, int icon, int textId, int tipId)
{
    const QIcon picture = icon < 0 ? QIcon() : CSharedIcons::GetIcon(icon);
    m_panes[pane].icon->setPixmap(picture.pixmap(QSize(16, 16), devicePixelRatio()));
    m_panes[pane].icon->setToolTip(ToToolTip(TextById(tipId)));
    m_panes[pane].text->setText(ToQt(TextById(textId)));
}

void CStatusArea::SetMessageText(std::u16string_view text) { m_panes.back().text->setText(ToQt(text)); }

void CStatusArea::SetConnectionState(int state)
{
    if (state == Connected) return Show(0, 5, 0, -1);
    if (state == GoingOnline) return Show(0, 4, -1, -1);
    Show(0, 2, 1, -1);
}

void CStatusArea::SetDataSetState(int) {}
void CStatusArea::SetLockState(int) {}
void CStatusArea::SetDeviceStatus(int) {}
void CStatusArea::SetCommunicating(bool) {}
void CStatusArea::SetModifiedInDevice(bool) {}
void CStatusArea::SetDirectMode(bool) {}

void CStatusArea::UpdateUI(std::int32_t code, std::u16string_view text)
{
    const XmlDocument info = code == 1 ? LoadXml(text).document : XmlDocument();
    if (!info) return;
    if (const XmlNode state = info.SelectOne(u"//@state")) SetConnectionState(ToConnectionState(state.InnerText()));
}

int CStatusArea::ToConnectionState(std::u16string_view word)
{
    if (word == u"Online") return Connected;
    if (word == u"GoingOnline") return GoingOnline;
    if (word == u"GoingOffline") return GoingOffline;
    return word == u"Aborted" ? Aborted : Disconnected;
}

int CStatusArea::ToDataSetState(std::u16string_view word)
{
    if (word == u"validModified") return ValidModified;
    if (word == u"invalidModified") return InvalidModified;
    return word == u"allDataLoaded" ? AllDataLoaded : Default;
}
