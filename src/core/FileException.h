#pragma once

#include "platform/Text.h"

#include <exception>
#include <string>

namespace FileHandling {

// Thrown if a file cannot be opened, read or found.
class file_exception : public std::exception
{
public:
    // `error` is an errno value or 0.
    file_exception(std::u16string_view location, std::u16string_view message, int error);

    // Returns the location, the message and the system error.
    Text GetText() const;
    Text GetSystemErrorText() const; // Empty if the error number is 0.
    const char* what() const noexcept override { return m_what.c_str(); }

private:
    Text m_location;
    Text m_message;
    int m_error;
    std::string m_what;
};

} // namespace FileHandling
