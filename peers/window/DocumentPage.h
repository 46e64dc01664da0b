// Creates a page that shows the documentation of a device. The DTM supplies this document for printing.
#pragma once

#include "platform/Text.h"

class QWidget;

QWidget* MakeDocumentPage(std::u16string_view documentation);
