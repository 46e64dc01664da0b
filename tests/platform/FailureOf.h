#pragma once

#include <functional>
#include <stdexcept>
#include <string>

// Runs `work` and returns the message of its exception, or "" if it throws none. Messages of std::invalid_argument
// start with "invalid_argument: ".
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
