// Saves and loads the parameter values as XML, together with the data of the objects added by AddPersistence().
#pragma once

#include "platform/Text.h"

class IPersistence;

class IPersistenceService
{
public:
    virtual ~IPersistenceService() = default;

    virtual IPersistence& GetPersistence() = 0;

    // `object` must outlive this service. `name` must be unique and a valid name for an XML element.
    virtual void AddPersistence(IPersistence& object, const Text& name) = 0;
    virtual IPersistence* FindPersistence(std::u16string_view name) const = 0;
};
