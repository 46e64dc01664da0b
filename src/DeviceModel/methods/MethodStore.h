// The methods of a device by their ids. It is filled at the start; from then on any thread may ask.
#pragma once

#include "DeviceModel/methods/IMethod.h"

#include <map>
#include <memory>

class ICommonServices;

class CMethodStore
{
public:
    explicit CMethodStore(ICommonServices& services) : m_services(services) {}

    void AddMethod(std::uint32_t id,
                   std::unique_ptr<IMethod> method); // Registers its name. The last one of an id stays.
    IMethod* GetMethod(std::uint32_t id) const;      // Logs an unknown id and answers null.

private:
    ICommonServices& m_services;
    std::map<std::uint32_t, std::unique_ptr<IMethod>> m_methods;
};
