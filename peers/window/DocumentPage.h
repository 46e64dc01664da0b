// Shows the documentation of a device, which its DTM creates for printing, as a page in the window.
#pragma once

#include "platform/Text.h"

class QWidget;

QWidget* MakeDocumentPage(std::u16string_view documentation);
