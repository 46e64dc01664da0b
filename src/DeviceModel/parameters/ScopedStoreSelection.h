// Selects a parameter store for the calling thread. The destructor selects the previous store again.
#pragma once

#include "DeviceModel/parameters/IParameters.h"

class ScopedStoreSelection
{
public:
    ScopedStoreSelection(IParameters& parameters, const IVirtualMemory& store)
        : m_parameters(parameters),
          m_previousStore(parameters.GetActiveVirtualMemory())
    {
        parameters.SelectVirtualMemoryByName(store);
    }
    ScopedStoreSelection(const ScopedStoreSelection&) = delete;
    ScopedStoreSelection& operator=(const ScopedStoreSelection&) = delete;
    ~ScopedStoreSelection()
    {
        if (m_previousStore) m_parameters.SelectVirtualMemoryByName(*m_previousStore);
    }

private:
    IParameters& m_parameters;
    IVirtualMemory* const m_previousStore;
};
