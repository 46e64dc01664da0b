#include "platform/ClassRegistry.h"

#include "platform/Files.h"
#include "platform/IniFile.h"
#include "platform/Library.h"
#include "platform/Settings.h"

namespace {

constexpr std::u16string_view c_description = u"Description";
constexpr std::u16string_view c_progId = u"VersionIndependentProgID";
constexpr std::u16string_view c_versionedProgId = u"ProgID";
constexpr std::u16string_view c_library = u"Library";

std::filesystem::path RegistrationFile() { return Settings::HomeFolder() / "classes"; }

} // namespace

void ClassRegistry::Register(const RegisteredClass& entry)
{
    const Text id = GuidToText(entry.id);
    IniFile::EditFile(RegistrationFile(), [&](IniFile& file) {
        file.RemoveSection(id);
        file.Set(id, c_description, entry.description);
        file.Set(id, c_progId, entry.progId);
        file.Set(id, c_versionedProgId, entry.versionedProgId);
        file.Set(id, c_library, Files::ToText(entry.library));
        for (const auto& [name, value] : entry.additionalValues)
            file.Set(id, name, value);
    });
}

void ClassRegistry::Unregister(const GUID& id)
{
    IniFile::EditFile(RegistrationFile(), [&](IniFile& file) { file.RemoveSection(GuidToText(id)); });
}

std::optional<RegisteredClass> ClassRegistry::Find(const GUID& id)
{
    RegisteredClass entry{.id = id};
    for (IniFile::Value& line : IniFile(RegistrationFile()).Values(GuidToText(id))) {
        if (line.name == c_description)
            entry.description = line.value;
        else if (line.name == c_progId)
            entry.progId = line.value;
        else if (line.name == c_versionedProgId)
            entry.versionedProgId = line.value;
        else if (line.name == c_library)
            entry.library = ToUtf8(line.value);
        else
            entry.additionalValues.emplace(line.name, line.value);
    }
    if (entry.library.empty()) return std::nullopt;
    return entry;
}

std::optional<GUID> ClassRegistry::FindByProgId(std::u16string_view progId)
{
    // Many classes have no ProgID, and an empty one would match all of them.
    if (progId.empty()) return std::nullopt;
    std::optional<GUID> found;
    const IniFile file(RegistrationFile());
    for (const Text& section : file.Sections()) {
        for (const std::u16string_view name : {c_progId, c_versionedProgId}) {
            // If several classes have the same ProgID, use the one that was registered last.
            if (EqualsIgnoringCase(file.Get(section, name).value_or(Text()), progId)) found = ParseGuid(section);
        }
    }
    return found;
}

Text ClassRegistry::GetVersionedProgId(const GUID& id)
{
    return IniFile(RegistrationFile()).Get(GuidToText(id), c_versionedProgId).value_or(Text());
}

ComPtr<IUnknown> ClassRegistry::Create(const GUID& id)
{
    const std::optional<RegisteredClass> entry = Find(id);
    if (!entry) throw ComError(REGDB_E_CLASSNOTREG);

    using GetClassObject = HRESULT(const GUID& classId, const GUID& interfaceId, void** object);
    auto* getClassObject = reinterpret_cast<GetClassObject*>(LoadFunction(entry->library, "DllGetClassObject"));
    if (!getClassObject)
        throw ComError(
            E_FAIL, {.description = u"Cannot load " + Files::ToText(entry->library) + u": " + GetLibraryLoadError()});

    ComPtr<IClassFactory> factory;
    ThrowIfFailed(getClassObject(id, IClassFactory::iid, reinterpret_cast<void**>(factory.Out())));
    ComPtr<IUnknown> object;
    ThrowIfFailed(factory->CreateInstance(nullptr, IUnknown::iid, reinterpret_cast<void**>(object.Out())));
    return object;
}

ComPtr<IUnknown> ClassRegistry::Create(std::u16string_view progId)
{
    const std::optional<GUID> id = FindByProgId(progId);
    if (!id) throw ComError(REGDB_E_CLASSNOTREG);
    return Create(*id);
}
