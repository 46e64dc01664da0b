// Owns all device methods. They must be added during initialization. After that, GetMethod is thread-safe.
#pragma once

#include "DeviceModel/methods/IMethod.h"

#include <map>
#include <memory>

class ICommonServices;

class CMethodStore
{
public:
    explicit CMethodStore(ICommonServices& services) : m_services(services) {}

    // Replaces any method that has the same id. Also registers the method's name with INameLookup.
    void AddMethod(std::uint32_t id, std::unique_ptr<IMethod> method);
    IMethod* GetMethod(std::uint32_t id) const; // Returns null and logs an error if the id is unknown.

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<IMethod>> m_methods;
};
