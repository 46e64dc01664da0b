// Owns all device methods, which are guided tasks such as a self-test. The map is not locked, so add all device methods
// before other threads call GetMethod().
#pragma once

#include "DeviceModel/methods/IMethod.h"

#include <map>
#include <memory>

class ICommonServices;

class CMethodStore
{
public:
    explicit CMethodStore(ICommonServices& services) : m_services(services) {}

    // Adds a device method, or replaces the one that has the same id. Also registers the name of the device method in
    // INameLookup.
    void AddMethod(std::uint32_t id, std::unique_ptr<IMethod> method);
    IMethod* GetMethod(std::uint32_t id) const; // Returns null and logs an error if the id is unknown.

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<IMethod>> m_methods;
};
