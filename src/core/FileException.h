#pragma once

#include "platform/Text.h"

#include <exception>
#include <string>

namespace FileHandling {

// A file that could not be opened, read or found.
class file_exception : public std::exception
{
public:
    file_exception(std::u16string_view location, std::u16string_view message, int error); // An errno value or 0.

    // "BinaryFileReader::Open: Failed opening file!, Last error: No such file or directory"
    Text GetText() const;
    Text GetSystemErrorText() const; // Empty without an error number.
    const char* what() const noexcept override { return m_what.c_str(); }

private:
    Text m_location;
    Text m_message;
    int m_error;
    std::string m_what;
};

} // namespace FileHandling
