#include "DeviceModel/methods/HARTMethodBase.h"

Text CHARTMethodBase::Run(const Text& argument, std::u16string_view progId, IMethod* caller)
{
    m_masks.ResetMasks();
    return CMethodBase::Run(argument, progId, caller);
}
