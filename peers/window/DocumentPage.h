// Creates a widget that shows the report that a DTM provides for printing. `documentation` is an XML document.
#pragma once

#include "platform/Text.h"

class QWidget;

QWidget* MakeDocumentPage(std::u16string_view documentation);
