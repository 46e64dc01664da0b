// The base class for the exceptions of other libraries. The framework catches these exceptions, and logs them or
// converts them to CBaseException.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class [[gnu::visibility("default")]] IBaseExceptionAdapter
{
public:
    IBaseExceptionAdapter() = default;
    IBaseExceptionAdapter(const IBaseExceptionAdapter&) = default;
    IBaseExceptionAdapter& operator=(const IBaseExceptionAdapter&) = default;
    virtual ~IBaseExceptionAdapter();

    virtual std::uint16_t GetErrorCode() const = 0;
    virtual Text GetLocation() const = 0;
    virtual Text GetDetailText() const = 0;
};
