// Owns a file descriptor.
#pragma once

#include <string_view>
#include <utility>

class Descriptor
{
public:
    explicit Descriptor(int descriptor = -1) : m_descriptor(descriptor) {} // A negative number means no descriptor.
    Descriptor(Descriptor&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, -1)) {}
    Descriptor& operator=(Descriptor other) noexcept
    {
        std::swap(m_descriptor, other.m_descriptor);
        return *this;
    }
    ~Descriptor(); // Closes the descriptor.

    int Get() const { return m_descriptor; }
    explicit operator bool() const { return m_descriptor >= 0; }

    // Writes all bytes, in a single system call if possible. Returns false and sets errno if not all bytes could be
    // written.
    bool Write(std::string_view bytes) const;

private:
    int m_descriptor;
};
