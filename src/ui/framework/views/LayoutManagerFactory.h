#pragma once

#include "ui/framework/views/ILayoutManager.h"

#include <memory>
#include <string_view>

namespace CLayoutManagerFactory {

// Returns null if `name` is neither "SingleColumnLayout" nor "DummyLayout".
std::unique_ptr<ILayoutManager> CreateLayoutManager(std::u16string_view name, IApplicationViewLayout& view);

} // namespace CLayoutManagerFactory
