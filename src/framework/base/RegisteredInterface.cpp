/*
 * Puts a COM object into the interface table and reports a ComError from there as a
 * CBaseException.
 */
#include "framework/base/RegisteredInterface.h"

#include "framework/base/BaseException.h"

std::uint32_t RegisterInterface(IUnknown* object, const GUID& interfaceId)
try {
    return InterfaceTable::Register(object, interfaceId);
} catch (const ComError&) {
    throw CBaseException(u"CGIT::RegisterInterface", BaseErrorCode::InterfaceNotRegistered);
}
