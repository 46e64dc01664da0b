// Creates a widget that shows a DTM's printable report. `documentation` is the XML document from the DTM.
#pragma once

#include "platform/Text.h"

class QWidget;

QWidget* MakeDocumentPage(std::u16string_view documentation);
