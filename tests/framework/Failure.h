// Failure runs some work and describes what it throws: code and detail of a CBaseException, the result of a ComError,
// or the message of a std::exception. It returns "none" if the work succeeds.
#pragma once

#include "framework/base/BaseException.h"

#include <functional>
#include <string>

// Describes a CBaseException.
inline std::string Failure(BaseErrorCode code, std::string_view detail = {})
{
    return std::to_string(static_cast<int>(code)) + " " + std::string(detail);
}

inline std::string Failure(const std::function<void()>& work)
{
    try {
        work();
    } catch (const CBaseException& error) {
        return Failure(error.GetErrorCode(), ToUtf8(error.GetDetailText()));
    } catch (const ComError& error) {
        return error.Result() == E_POINTER ? "E_POINTER" : error.Result() == DISP_E_TYPEMISMATCH ? "mismatch" : "COM";
    } catch (const std::exception& error) {
        return error.what();
    }
    return "none";
}
