// Finds classes by id or ProgID. The registration file is written by the libraries' own DllRegisterServer.
#pragma once

#include "platform/ComPtr.h"
#include "platform/Guid.h"
#include "platform/Text.h"

#include <filesystem>
#include <map>
#include <optional>
#include <vector>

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

void Register(const RegisteredClass& entry); // Replaces an older entry of the same id.
void Unregister(const GUID& id);             // Leaves the entries of all other classes alone.

std::optional<RegisteredClass> Find(const GUID& id);
std::optional<GUID> FindByProgId(std::u16string_view progId); // With or without version, in any case.
Text ProgIdOf(const GUID& id);                                // Empty if unknown.

// Loads the library of the class and creates an object. Throws ComError, REGDB_E_CLASSNOTREG for an unknown class.
ComPtr<IUnknown> Create(const GUID& id);
ComPtr<IUnknown> Create(std::u16string_view progId);

} // namespace ClassRegistry
