#include "framework/frame/FdtVersionExtender.h"

bool CFdtVersionExtender_1_2_1::VerifyOutgoingCondition(DTMOutgoingCondition condition) const
{
    return IsAllowed(condition, m_status.GetState());
}
