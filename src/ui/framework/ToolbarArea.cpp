#include "ui/framework/ToolbarArea.h"

#include "ui/framework/QtText.h"

void CToolbarArea::AddButtonWithIcon(int, const QIcon&, int, std::u16string_view) {}

void CToolbarArea::AddButtonFromFile(int commandId, std::u16string_view path, int style, std::u16string_view toolTip)
{
    AddButtonWithIcon(commandId, QIcon(ToQt(path)), style, toolTip);
}

void CToolbarArea::RemoveButton(int) {}
void CToolbarArea::EnableButton(int, bool) {}
void CToolbarArea::AddSeparator() {}
