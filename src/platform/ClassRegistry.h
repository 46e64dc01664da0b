// Finds classes by id or ProgID and creates objects of them. The libraries register their classes themselves, by their
// DllRegisterServer; a class can be created as soon as that has returned, in every process.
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
    Text progId;          // Without version, as callers name the class.
    Text versionedProgId; // "Name.Class.1".
    std::filesystem::path library;
    std::map<Text, Text> values; // Whatever else the library wants to be known of the class.
};

namespace ClassRegistry {

// Both throw std::system_error if the registration file cannot be written.
void Register(const RegisteredClass& entry); // Replaces an older entry of the same id.
void Unregister(const GUID& id);             // Leaves the entries of all other classes alone.

std::optional<RegisteredClass> Find(const GUID& id);
std::optional<GUID> FindByProgId(std::u16string_view progId); // With or without version, in any case.
Text ProgIdOf(const GUID& id);                                // With version; empty if unknown.

// Throw ComError: REGDB_E_CLASSNOTREG for an unknown class, E_FAIL for a library that does not load, else the failure
// of the creation with its error information.
ComPtr<IUnknown> Create(const GUID& id);
ComPtr<IUnknown> Create(std::u16string_view progId);

} // namespace ClassRegistry
