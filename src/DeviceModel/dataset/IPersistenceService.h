// The device model's text in the data set: the values of both stores, and what further objects add to it. The
// multiplexer has no such objects.
#pragma once

#include "platform/Text.h"

class IPersistence;

class IPersistenceService
{
public:
    virtual ~IPersistenceService() = default;

    virtual IPersistence& GetPersistence() = 0;

    // The name becomes that of an XML element; the first object of a name stays. Nobody owns it here.
    virtual void AddPersistence(IPersistence& object, const Text& name) = 0;
    virtual IPersistence* FindPersistence(std::u16string_view name) const = 0; // Null if there is none.
};
