/*
 * Turns a DTM's XML report into HTML and shows it in a text browser. Each variable list becomes a
 * heading with a table, and nested lists follow their parent through recursion. A document that
 * does not parse gives an empty page.
 */
#include "peers/window/DocumentPage.h"

#include "platform/Xml.h"
#include "ui/framework/QtText.h"

#include <QTextBrowser>

static void Write(QString& html, const XmlNode& list)
{
    const auto text = [](const XmlNode& node, std::u16string_view attribute) {
        // Report text is escaped so that a value such as "<5" appears literally and is not read as
        // markup. A missing attribute becomes empty text.
        return ToQt(node.AttributeValue(attribute).value_or(Text())).toHtmlEscaped();
    };
    html += "<h3>" + text(list, u"fdt:name") + "</h3><table cellpadding=3>";
    for (const XmlNode& variable : list.Select(u"./DocumentVariable"))
        html += "<tr><td>" + text(variable, u"fdt:name") + "</td><td><b>" + text(variable, u"fdt:display") +
                "</b></td></tr>";
    html += "</table>";
    for (const XmlNode& inner : list.Select(u"./DocumentVariables"))
        Write(html, inner);
}

QWidget* MakeDocumentPage(std::u16string_view documentation)
{
    QString html;
    if (const XmlLoadResult loaded = LoadXml(documentation)) {
        html = "<h2>" + ToQt(loaded.document.RootElement().AttributeValue(u"title").value_or(Text())).toHtmlEscaped() +
               "</h2>";
        // Selects only the top-level lists, because Write reaches the inner ones itself and they
        // would otherwise appear twice.
        for (const XmlNode& list : loaded.document.Select(u"/FDT/DocumentVariables"))
            Write(html, list);
    }
    auto* page = new QTextBrowser;
    page->setOpenLinks(false);
    page->setHtml(html);
    return page;
}
