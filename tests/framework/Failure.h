// Failure() runs some work and describes the exception that it throws. For a CBaseException, returns the error code and
// the detail text, such as "558 //@tag". For a ComError, returns a short name for the HRESULT. For other exceptions,
// returns the message. Returns "none" if the work succeeds.
#pragma once

#include "framework/base/BaseException.h"

#include <functional>
#include <string>

// Describes a CBaseException in the same way as Failure().
inline std::string DescribeFailure(BaseErrorCode code, std::string_view detail = {})
{
    return std::to_string(static_cast<int>(code)) + " " + std::string(detail);
}

inline std::string Failure(const std::function<void()>& work)
{
    try {
        work();
    } catch (const CBaseException& error) {
        return DescribeFailure(error.GetErrorCode(), ToUtf8(error.GetDetailText()));
    } catch (const ComError& error) {
        return error.Result() == E_POINTER ? "E_POINTER" : error.Result() == DISP_E_TYPEMISMATCH ? "mismatch" : "COM";
    } catch (const std::exception& error) {
        return error.what();
    }
    return "none";
}
