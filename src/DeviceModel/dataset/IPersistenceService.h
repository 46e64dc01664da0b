// Saves the device model as XML and loads it again. The XML contains the parameter values in the online store and in
// the offline store. Other objects can add their own data.
#pragma once

#include "platform/Text.h"

class IPersistence;

class IPersistenceService
{
public:
    virtual ~IPersistenceService() = default;

    virtual IPersistence& GetPersistence() = 0;

    // Saves the data of `object` together with the parameters, in an XML element called `name`. Ignores the object if
    // the name is already in use. `object` must outlive this service.
    virtual void AddPersistence(IPersistence& object, const Text& name) = 0;
    virtual IPersistence* FindPersistence(std::u16string_view name) const = 0; // Returns null if the name is unknown.
};
