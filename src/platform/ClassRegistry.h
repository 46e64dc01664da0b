// Finds registered COM classes by id or ProgID, and creates objects. Libraries register their classes in
// DllRegisterServer.
#pragma once

#include "platform/ComPtr.h"
#include "platform/Guid.h"
#include "platform/Text.h"

#include <filesystem>
#include <map>
#include <optional>

struct RegisteredClass
{
    GUID id{};
    Text description;
    Text progId;          // Without the version, as in "Name.Class". Most callers use this name.
    Text versionedProgId; // With the version, as in "Name.Class.1".
    std::filesystem::path library;
    std::map<Text, Text> additionalValues; // Any other values to store with the class, such as its threading model.
};

namespace ClassRegistry {

// Register and Unregister throw std::system_error if the registration file cannot be written.
void Register(const RegisteredClass& entry); // Replaces an existing entry with the same id.
void Unregister(const GUID& id);

std::optional<RegisteredClass> Find(const GUID& id);

// Finds a class by its ProgID, with or without the version. Case-insensitive.
std::optional<GUID> FindByProgId(std::u16string_view progId);

// Returns an empty string if the class is unknown.
Text GetVersionedProgId(const GUID& id);

// Throws ComError if the object cannot be created.
ComPtr<IUnknown> Create(const GUID& id);
ComPtr<IUnknown> Create(std::u16string_view progId);

} // namespace ClassRegistry
