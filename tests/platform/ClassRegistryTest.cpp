/*
 * Tests how COM classes are registered, found and created, using a small library, Lamp.so. Some
 * tests go through RegisterLibrary() and ClassRegistry, which keep their entries in the file
 * "classes" in the home folder. Others call the functions exported by the library directly, and so
 * need no registration. Settings decide which folder a library is loaded from.
 */
#include "platform/ClassRegistry.h"

#include "platform/Files.h"
#include "platform/Library.h"
#include "platform/Settings.h"
#include "tests/platform/lamp/ILamp.h"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

fs::path LampFolder() { return fs::canonical(FolderOfThisLibrary() / "../lib"); }

template <typename Function>
Function* LoadLampFunction(const char* name)
{
    // Nothing checks that Function matches the exported function, so the caller must give the
    // exact signature.
    return reinterpret_cast<Function*>(LoadFunction(LampFolder() / "Lamp.so", name));
}

ComPtr<IClassFactory> GetLampFactory()
{
    ComPtr<IClassFactory> factory;
    auto* getClassObject = LoadLampFunction<HRESULT(const GUID&, const GUID&, void**)>("DllGetClassObject");
    ThrowIfFailed(getClassObject(c_lampClass, IClassFactory::iid, reinterpret_cast<void**>(factory.Out())));
    return factory;
}

HRESULT ResultOfCreating(std::u16string_view progId)
{
    try {
        ClassRegistry::Create(progId);
        return S_OK;
    } catch (const ComError& error) {
        return error.Result();
    }
}

} // namespace

TEST(ClassRegistry, CreatesObjectsOfRegisteredClasses)
{
    EXPECT_EQ(ResultOfCreating(u"House.Lamp"), REGDB_E_CLASSNOTREG);
    ASSERT_EQ(RegisterLibrary(u"Lamp.so", LampFolder()), S_OK);

    EXPECT_EQ(ClassRegistry::Create(c_lampClass).As<ILamp>()->TurnOn(), S_OK);
    EXPECT_TRUE(ClassRegistry::Create(u"House.Lamp").As<ILamp>());
    // A ProgID is found with or without its version, and in upper or lower case.
    EXPECT_TRUE(ClassRegistry::Create(u"house.lamp.1").As<ILamp>());
    EXPECT_EQ(ClassRegistry::GetVersionedProgId(c_lampClass), u"House.Lamp.1");
    EXPECT_EQ(ClassRegistry::Find(c_lampClass)->library, LampFolder() / "Lamp.so");
    EXPECT_EQ(ClassRegistry::Find(c_lampClass)->additionalValues.at(u"ThreadingModel"), u"Apartment");
}

TEST(ClassRegistry, ReportsWhyAnObjectCannotBeCreated)
{
    ASSERT_EQ(RegisterLibrary(u"Lamp.so", LampFolder()), S_OK);
    try {
        ClassRegistry::Create(u"House.BrokenLamp");
        FAIL();
    } catch (const ComError& error) {
        EXPECT_EQ(error.Result(), E_INVALIDARG);
        // The source is the versioned ProgID although the object was requested without a version.
        EXPECT_EQ(error.Source(), u"House.BrokenLamp.1");
        EXPECT_EQ(error.Description(), u"No bulb");
    }

    const GUID idOfLostClass = u"00000000-0000-0000-0000-000000000001"_guid;
    // The class is registered but its library does not exist, which must give a different error
    // than an unknown class.
    ClassRegistry::Register({.id = idOfLostClass, .progId = u"House.Lost", .library = "/nowhere/Lost.so"});
    EXPECT_EQ(ResultOfCreating(u"House.Lost"), E_FAIL);
    // House.Lost has no versioned ProgID. Even so, searching for an empty ProgID must not find this class.
    EXPECT_EQ(ResultOfCreating(u""), REGDB_E_CLASSNOTREG);
}

TEST(ClassRegistry, UnregisteringAClassKeepsAllOtherEntries)
{
    const fs::path file = Settings::HomeFolder() / "classes";
    const auto content = [&] {
        std::error_code error;
        return Files::Read(file, error);
    };
    // An entry and a comment that the library did not write. They must survive unchanged, since
    // the test compares the whole content of the file.
    FileAppender(file, true).Write(u"# Mine.\n[{00000000-0000-0000-0000-000000000001}]\nProgID = House.Door.1\n");
    const auto before = content();

    ASSERT_EQ(RegisterLibrary(u"Lamp.so", LampFolder()), S_OK);
    // Registering twice must not leave a second entry behind, because the single call of
    // DllUnregisterServer has to restore the file exactly.
    ASSERT_EQ(RegisterLibrary(u"Lamp.so", LampFolder()), S_OK);
    EXPECT_NE(content(), before);
    EXPECT_EQ(LoadLampFunction<HRESULT()>("DllUnregisterServer")(), S_OK);
    EXPECT_EQ(content(), before);
}

TEST(Library, IsInUseWhileAnObjectOrALockExists)
{
    auto* canUnload = LoadLampFunction<HRESULT()>("DllCanUnloadNow");
    EXPECT_EQ(canUnload(), S_OK);
    {
        ComPtr<ILamp> lamp;
        ASSERT_EQ(GetLampFactory()->CreateInstance(nullptr, ILamp::iid, reinterpret_cast<void**>(lamp.Out())), S_OK);
        EXPECT_EQ(canUnload(), S_FALSE);
    }
    EXPECT_EQ(canUnload(), S_OK);
    // The temporary factory is released at the end of this statement. The lock must therefore
    // count for the library as a whole and not end with the factory.
    GetLampFactory()->LockServer(true);
    EXPECT_EQ(canUnload(), S_FALSE);
    GetLampFactory()->LockServer(false);
    EXPECT_EQ(canUnload(), S_OK);
}

TEST(ClassFactory, RejectsUnsupportedClassesInterfacesAndAggregation)
{
    const ComPtr<IClassFactory> factory = GetLampFactory();
    int anything = 0;
    // Starts as a non-null pointer, so the check below proves that a failed CreateInstance()
    // resets it.
    void* object = &anything;
    EXPECT_EQ(factory->CreateInstance(nullptr, IDispatch::iid, &object), E_NOINTERFACE);
    EXPECT_EQ(object, nullptr);
    EXPECT_EQ(factory->CreateInstance(factory.Get(), IUnknown::iid, &object), CLASS_E_NOAGGREGATION);
    EXPECT_EQ(factory->CreateInstance(nullptr, IUnknown::iid, nullptr), E_POINTER);

    auto* getClassObject = LoadLampFunction<HRESULT(const GUID&, const GUID&, void**)>("DllGetClassObject");
    EXPECT_EQ(getClassObject(ILamp::iid, IClassFactory::iid, &object), CLASS_E_CLASSNOTAVAILABLE);
    EXPECT_EQ(getClassObject(c_lampClass, ILamp::iid, &object), E_NOINTERFACE);
}

TEST(Library, IsLoadedFromTheSystemFolderFirst)
{
    const fs::path empty = Settings::HomeFolder();
    // The home folder contains no Lamp.so and no System folder is set yet, so there is nothing to
    // load.
    EXPECT_EQ(RegisterLibrary(u"Lamp.so", empty), E_FAIL);

    Settings::Set(u"Folders", u"System", Files::ToText(LampFolder()));
    EXPECT_EQ(RegisterLibrary(u"Lamp.so", empty), S_OK);

    Settings::Set(u"Folders", u"System", Files::ToText(empty));
    // The System folder no longer has the library, so the search falls back to the folder passed
    // as an argument.
    EXPECT_EQ(RegisterLibrary(u"Lamp.so", LampFolder()), S_OK);
    EXPECT_EQ(RegisterLibrary(u"libplatform.so", LampFolder()), E_FAIL); // This library has no COM classes.
}

TEST(Library, FindsItsDependenciesInItsOwnFolder)
{
    const fs::path copy = Settings::HomeFolder() / "copy";
    fs::copy(LampFolder(), copy);
    // ldd prints the path to which each dependency resolves. grep succeeds, and the command
    // returns 0, only if that path lies in the copied folder; a dependency still taken from the
    // original folder would not match. With -F, the dots in the path are plain characters.
    const std::string searchCommand = "ldd " + (copy / "Lamp.so").string() + " | grep -qF " + copy.string();
    for (const char* dependency : {"/libplatform.so", "/libfdt.so"})
        EXPECT_EQ(std::system((searchCommand + dependency).c_str()), 0) << dependency;
}
