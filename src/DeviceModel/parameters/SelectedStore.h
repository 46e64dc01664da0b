// Makes a store the active one of this thread, for as long as this lives. Then the former one is active again.
#pragma once

#include "DeviceModel/parameters/IParameters.h"

class SelectedStore
{
public:
    SelectedStore(IParameters& parameters, const IVirtualMemory& store)
        : m_parameters(parameters),
          m_former(parameters.GetActiveVirtualMemory())
    {
        parameters.SelectVirtualMemoryByName(store);
    }
    SelectedStore(const SelectedStore&) = delete;
    SelectedStore& operator=(const SelectedStore&) = delete;
    ~SelectedStore()
    {
        if (m_former) m_parameters.SelectVirtualMemoryByName(*m_former);
    }

private:
    IParameters& m_parameters;
    IVirtualMemory* const m_former;
};
