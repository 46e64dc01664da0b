// Returns the message of the standard exception that `work` throws, or "" if it throws none.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>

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
