// Stores the methods of a device by their ids. All methods must be added during the initialization. After that,
// GetMethod is thread-safe.
#pragma once

#include "DeviceModel/methods/IMethod.h"

#include <map>
#include <memory>

class ICommonServices;

class CMethodStore
{
public:
    explicit CMethodStore(ICommonServices& services) : m_services(services) {}

    // Also registers the name of the method. If the id is already in use, the new method replaces the old method.
    void AddMethod(std::uint32_t id, std::unique_ptr<IMethod> method);
    IMethod* GetMethod(std::uint32_t id) const; // Returns null and logs an error if the id is unknown.

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<IMethod>> m_methods;
};
