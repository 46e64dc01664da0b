/*
 * Keeps the layout file in memory and returns translated copies of single layouts.
 */
#include "DeviceModel/descriptions/LayoutBuilder.h"

#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"

void CLayoutBuilder::Load(const std::filesystem::path& file)
{
    try {
        m_layouts = GetXMLLoader().LoadFromFile(file, true);
    } catch (...) {
        RethrowException(u"CLayoutBuilder::Load");
    }
}

Text CLayoutBuilder::GetLayoutDescription(std::u16string_view progId) const
{
    XmlNode layout = m_layouts.SelectOne(u"//UILayoutDescription[@progId={}]", {progId});
    // The default layout is the one without a `progId` attribute.
    if (!layout) layout = m_layouts.SelectOne(u"//UILayoutDescription[not(@progId)]");
    if (!layout) return u"<UILayoutDescription />";

    // Translate a copy, because changing the node itself would alter `m_layouts` for later calls
    // and other threads.
    const XmlDocument translated = LoadXml(layout.ToXml()).document;
    TranslateAttributeValues(translated);
    return translated.ToXml();
}
