// What a DTM gives a frame to print, as a page to read.
#pragma once

#include "platform/Text.h"

class QWidget;

QWidget* MakeDocumentPage(std::u16string_view documentation);
