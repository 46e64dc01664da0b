// Other libraries can derive their exceptions from this class, so that the framework can log these exceptions and
// convert them to CBaseException.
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
