// Owns all device methods, which are guided tasks such as a self-test.
#pragma once

#include "DeviceModel/methods/IMethod.h"

#include <map>
#include <memory>

class ICommonServices;

class CMethodStore
{
public:
    explicit CMethodStore(ICommonServices& services) : m_services(services) {}

    // Adds a device method, or replaces the one with the same id.
    void AddMethod(std::uint32_t id, std::unique_ptr<IMethod> method);
    IMethod* GetMethod(std::uint32_t id) const; // Returns null and logs an error if the id is unknown.

private:
    ICommonServices& m_services;

    // Not protected by a lock, so add all device methods before other threads call GetMethod().
    std::map<std::uint32_t, std::unique_ptr<IMethod>> m_methods;
};
