#pragma once

#include "platform/Text.h"

// These functions add a "/" between their arguments if needed.
Text CombinePath(std::u16string_view folder, std::u16string_view name); // An empty folder means the current folder.
Text CombineUrlPath(std::u16string_view base, std::u16string_view part);
