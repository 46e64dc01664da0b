// Functions that join paths that are stored as text.
#pragma once

#include "platform/Text.h"

// Joins a folder and a name. Adds a "/", unless the folder ends with "/" or a backslash. An empty folder means the
// current folder.
Text CombinePath(std::u16string_view folder, std::u16string_view name);

// Returns the path of a channel: the path of its DTM, a "/", and the name of the channel. Does not add the "/" if
// `base` already ends with one.
Text CombineUrlPath(std::u16string_view base, std::u16string_view part);
