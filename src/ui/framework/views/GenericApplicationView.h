// A page of parameter controls, as a layout describes it.
#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

class CGenericApplicationView final : public CApplicationViewBase
{
};
