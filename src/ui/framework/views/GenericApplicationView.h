// A view whose controls are created from a GenericView element in a layout description.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CGenericApplicationView final : public CApplicationViewBase
{
};
