// Owns a file descriptor.
#pragma once

#include <string_view>
#include <utility>

class Descriptor
{
public:
    explicit Descriptor(int descriptor = -1) : m_descriptor(descriptor) {} // Negative: none.
    Descriptor(Descriptor&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, -1)) {}
    Descriptor& operator=(Descriptor other) noexcept
    {
        std::swap(m_descriptor, other.m_descriptor);
        return *this;
    }
    ~Descriptor(); // Closes it.

    int Get() const { return m_descriptor; }
    explicit operator bool() const { return m_descriptor >= 0; }

    // Writes all of it, in one go if the system lets it. False, with errno set, if some of it could not be written.
    bool Write(std::string_view bytes) const;

private:
    int m_descriptor;
};
