// Describes the COM classes of a library:
//
//     constexpr NamedValue c_lampValues[] = {{u"ThreadingModel", u"Apartment"}};
//     constexpr ComClass c_classes[] = {
//         {u"..."_guid, u"Lamp Class", u"House.Lamp", u"House.Lamp.1", CreateObject<Lamp>, c_lampValues}};
//     std::span<const ComClass> ComClasses() { return c_classes; }
#pragma once

#include "platform/ComObject.h"

#include <span>

struct NamedValue
{
    const char16_t* name;
    const char16_t* value;
};

struct ComClass
{
    GUID id;
    const char16_t* description;
    const char16_t* progId;
    const char16_t* versionedProgId;
    ComPtr<IUnknown> (*create)();
    std::span<const NamedValue> additionalValues = {};
};

// Every library with COM classes must define this function.
std::span<const ComClass> ComClasses();

// Creates an object of class T. Most classes use this function as their ComClass::create.
template <typename T>
ComPtr<IUnknown> CreateObject()
{
    return MakeObject<T>()->Identity();
}
