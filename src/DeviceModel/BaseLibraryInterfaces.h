// Gives the device model access to the DTM and its objects, such as the device type and the UI manager.
#pragma once

#include <filesystem>

// Declarations are enough here, because the classes below only store and return pointers to these
// types.
class CDTMBase;
class CDeviceType;
class CFunctionManager;
class CHartAccessSynchron;
class CPersistenceManager;
class IContainerServices;
class IDTMStatus;
class IUIManager;

// Bundles pointers to objects that belong to others. It deletes none of them, so they must outlive
// it. The members are const: the set is fixed at construction and cannot be assigned later.
class CBaseLibraryInterfaces
{
public:
    // Stores the pointers as they come, without a check for null.
    CBaseLibraryInterfaces(CDTMBase* dtm, IUIManager* uiManager, std::filesystem::path moduleDirectory,
                           CDeviceType* deviceType, IContainerServices* containerServices,
                           CFunctionManager* functionManager, IDTMStatus* dtmStatus,
                           CPersistenceManager* persistenceManager)
        : m_dtm(dtm),
          m_uiManager(uiManager),
          m_moduleDirectory(std::move(moduleDirectory)),
          m_deviceType(deviceType),
          m_containerServices(containerServices),
          m_functionManager(functionManager),
          m_dtmStatus(dtmStatus),
          m_persistenceManager(persistenceManager)
    {
    }
    // Virtual because the device model owns the object through a pointer to this base class. It
    // also makes the `dynamic_cast` to the HART variant possible.
    virtual ~CBaseLibraryInterfaces() = default;

    CDTMBase* GetDTMBase() const { return m_dtm; }
    IUIManager* GetUIManager() const { return m_uiManager; }
    // Returns a reference into this object, so copy the path if it must live longer.
    const std::filesystem::path& GetModuleDirectory() const { return m_moduleDirectory; }
    CDeviceType* GetDeviceType() const { return m_deviceType; }
    IContainerServices* GetContainerServices() const { return m_containerServices; }
    CFunctionManager* GetFunctionManager() const { return m_functionManager; }
    IDTMStatus* GetDTMStatus() const { return m_dtmStatus; }
    CPersistenceManager* GetPersistenceManager() const { return m_persistenceManager; }

private:
    CDTMBase* const m_dtm;
    IUIManager* const m_uiManager;
    // The only member that is held by value. The constructor takes its own copy of the path.
    const std::filesystem::path m_moduleDirectory;
    CDeviceType* const m_deviceType;
    IContainerServices* const m_containerServices;
    CFunctionManager* const m_functionManager;
    IDTMStatus* const m_dtmStatus;
    CPersistenceManager* const m_persistenceManager;
};

// Extends CBaseLibraryInterfaces with access to the HART connection.
class CHartBaseLibraryInterfaces final : public CBaseLibraryInterfaces
{
public:
    // Takes the HART access first and forwards the rest unchanged to the base constructor, so the
    // remaining arguments must follow that constructor's order.
    template <typename... Arguments>
    explicit CHartBaseLibraryInterfaces(CHartAccessSynchron* hartAccess, Arguments&&... arguments)
        : CBaseLibraryInterfaces(std::forward<Arguments>(arguments)...),
          m_hartAccess(hartAccess)
    {
    }

    CHartAccessSynchron* GetHartAccessSynchron() const { return m_hartAccess; }

private:
    // Not owned, like the pointers in the base class.
    CHartAccessSynchron* const m_hartAccess;
};
