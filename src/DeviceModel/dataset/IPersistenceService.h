// Saves the device model to the data set and loads it again. The saved data consists of the values in both stores and
// the data of additional objects. The multiplexer has no additional objects.
#pragma once

#include "platform/Text.h"

class IPersistence;

class IPersistenceService
{
public:
    virtual ~IPersistenceService() = default;

    virtual IPersistence& GetPersistence() = 0;

    // AddPersistence adds an object whose data is saved in the XML element `name`. If the name is already in use, the
    // new object is ignored. `object` must outlive this service.
    //
    // FindPersistence returns null if no object has this name.
    virtual void AddPersistence(IPersistence& object, const Text& name) = 0;
    virtual IPersistence* FindPersistence(std::u16string_view name) const = 0;
};
