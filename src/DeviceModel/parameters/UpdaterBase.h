// Updates data that depends on the value of a parameter. Update() is called after each change of the value.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class CPrimitiveParameter;
class IVirtualMemory;

class CUpdaterBase
{
public:
    CUpdaterBase(IVirtualMemory* store, std::uint32_t context) : m_store(store), m_context(context) {}
    virtual ~CUpdaterBase() = default;

    virtual bool Update(CPrimitiveParameter& parameter, Text& message) = 0;
    virtual bool HandleUpdateFailure(CPrimitiveParameter& parameter) = 0; // Not called yet.

protected:
    IVirtualMemory* const m_store;
    const std::uint32_t m_context;
};
