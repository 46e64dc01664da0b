/*
 * Creates the layout manager that a layout description names and connects it to its view.
 */
#include "ui/framework/views/LayoutManagerFactory.h"

#include "ui/framework/views/DummyLayout.h"
#include "ui/framework/views/SingleColumnLayout.h"

std::unique_ptr<ILayoutManager> CLayoutManagerFactory::CreateLayoutManager(std::u16string_view name,
                                                                           IApplicationViewLayout& view)
{
    std::unique_ptr<ILayoutManager> manager;
    if (name == u"SingleColumnLayout") manager = std::make_unique<CSingleColumnLayout>();
    if (name == u"DummyLayout") manager = std::make_unique<CDummyLayout>();
    // An unknown name leaves the manager null, and the caller must handle that result. The manager
    // keeps no ownership of the view.
    if (manager) manager->SetLayoutTarget(&view);
    return manager;
}
