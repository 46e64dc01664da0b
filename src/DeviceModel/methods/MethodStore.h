// Owns all device methods. GetMethod is thread-safe once all methods have been added.
#pragma once

#include "DeviceModel/methods/IMethod.h"

#include <map>
#include <memory>

class ICommonServices;

class CMethodStore
{
public:
    explicit CMethodStore(ICommonServices& services) : m_services(services) {}

    // Replaces any device method that has the same id. Also adds the name to INameLookup.
    void AddMethod(std::uint32_t id, std::unique_ptr<IMethod> method);
    IMethod* GetMethod(std::uint32_t id) const; // Returns null and logs an error if the id is unknown.

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<IMethod>> m_methods;
};
