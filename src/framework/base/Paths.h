#pragma once

#include "platform/Text.h"

// Joins a folder and a file name, adding a "/" if needed. An empty folder means the current folder.
Text CombinePath(std::u16string_view folder, std::u16string_view name);

// Joins the path of a DTM and the name of a channel, adding a "/" if needed.
Text CombineUrlPath(std::u16string_view base, std::u16string_view part);
