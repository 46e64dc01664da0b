#pragma once

#include <functional>
#include <stdexcept>
#include <string>

// Calls `work` and returns the message of the exception that it throws, or "" if it does not throw. If the exception is
// a std::invalid_argument, adds "invalid_argument: " before the message.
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
