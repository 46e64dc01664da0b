// Owns all device methods and finds them by their ids. The methods must be added during the initialization. After that,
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

    // Also registers the method's name, so that the method can be found by its name. If the id is already in use, the
    // new method replaces the old one.
    void AddMethod(std::uint32_t id, std::unique_ptr<IMethod> method);
    IMethod* GetMethod(std::uint32_t id) const; // Returns null and logs an error if the id is unknown.

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<IMethod>> m_methods;
};
