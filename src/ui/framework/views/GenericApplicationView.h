// A view that is defined completely by a GenericView element in a layout description.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CGenericApplicationView final : public CApplicationViewBase
{
};
