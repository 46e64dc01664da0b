// Selects the active store of the calling thread until the end of the scope. Then selects the previous store again.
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
