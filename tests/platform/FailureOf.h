// FailureOf() runs a function and returns the message of the exception that the function throws.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>

// Returns "" if `work` throws no exception. For std::invalid_argument, the message begins with "invalid_argument: ".
inline std::string FailureOf(const std::function<void()>& work)
{
    try {
        work();
    } catch (const std::invalid_argument& failure) {
        return std::string("invalid_argument: ") + failure.what();
    } catch (const std::runtime_error& failure) {
        return failure.what();
    }
    return "";
}
