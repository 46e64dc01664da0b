// Makes the layout manager that a layout description names.
#pragma once

#include "ui/framework/views/ILayoutManager.h"

#include <memory>
#include <string_view>

namespace CLayoutManagerFactory {

// "SingleColumnLayout" or "DummyLayout", for this view; null for any other name.
std::unique_ptr<ILayoutManager> CreateLayoutManager(std::u16string_view name, IApplicationViewLayout& target);

} // namespace CLayoutManagerFactory
