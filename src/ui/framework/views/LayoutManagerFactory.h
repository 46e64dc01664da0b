#pragma once

#include "ui/framework/views/ILayoutManager.h"

#include <memory>
#include <string_view>

namespace CLayoutManagerFactory {

// Creates a layout manager for `view`. `name` comes from the layout description and must be "SingleColumnLayout" or
// "DummyLayout". Returns null for any other name.
std::unique_ptr<ILayoutManager> CreateLayoutManager(std::u16string_view name, IApplicationViewLayout& view);

} // namespace CLayoutManagerFactory
