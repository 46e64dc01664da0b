#include "platform/Descriptor.h"

#include <unistd.h>

Descriptor::~Descriptor()
{
    if (*this) ::close(m_descriptor);
}

bool Descriptor::Write(std::string_view bytes) const
{
    while (!bytes.empty()) {
        const ssize_t written = ::write(m_descriptor, bytes.data(), bytes.size());
        if (written < 0) return false;
        bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}
