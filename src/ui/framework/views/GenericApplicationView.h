// A view whose content comes entirely from a GenericView element in a layout description.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CGenericApplicationView final : public CApplicationViewBase
{
};
