// Failure() describes an exception as a short string that tests can compare.
#pragma once

#include "framework/base/BaseException.h"

#include <functional>
#include <string>

// Returns an error code and its detail text in the same format as Failure(), such as "545 x".
inline std::string DescribeFailure(BaseErrorCode code, std::string_view detail = {})
{
    return std::to_string(static_cast<int>(code)) + " " + std::string(detail);
}

// Returns "none" if `work` succeeds, or the error code and detail text of a CBaseException, such as "545 x".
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
