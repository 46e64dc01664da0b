#include "core/FileException.h"

#include "platform/Files.h"

namespace FileHandling {

file_exception::file_exception(std::u16string_view location, std::u16string_view message, int error)
    : m_location(location),
      m_message(message),
      m_error(error),
      m_what(ToUtf8(GetText()))
{
}

Text file_exception::GetText() const
{
    const Text text = m_location + u": " + m_message;
    return m_error == 0 ? text : text + u", Last error: " + GetSystemErrorText();
}

Text file_exception::GetSystemErrorText() const { return m_error == 0 ? Text() : Files::GetErrnoText(m_error); }

} // namespace FileHandling
