// Joins paths that are texts.
#pragma once

#include "platform/Text.h"

// A folder that ends with a separator, "/" or a backslash, gets no second one; an empty folder is the current one.
Text CombinePath(std::u16string_view folder, std::u16string_view name);

// The path of a channel: that of its DTM, "/" and the channel.
Text CombineUrlPath(std::u16string_view base, std::u16string_view part);
