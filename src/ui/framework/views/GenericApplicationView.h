// A view that is completely defined by a GenericView element of a layout description.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CGenericApplicationView final : public CApplicationViewBase
{
};
