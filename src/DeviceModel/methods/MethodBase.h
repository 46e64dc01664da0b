// The base class of all device methods. Derived classes implement Execute(), which does the actual work.
#pragma once

#include "DeviceModel/methods/BuiltInLibraryBase.h"
#include "DeviceModel/methods/IMethod.h"
#include "DeviceModel/methods/MethodVariableVM.h"

class CMethodBase : public IMethod
{
public:
    void ClearAbortRequest() override { GetBuiltInFunctions().TakeAbortRequest(); }
    Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) override;
    void Abort() override;
    void SetResponse(const Text& response) override;

    IMethod* GetCaller() const override { return m_caller; }
    IMethod* GetRunningSubMethod() const override;

    std::uint32_t GetID() const override { return m_id; }
    const Text& GetName() const override { return m_name; }
    const Text& GetLabel() const override { return m_labelKey; }
    void SetLabel(Text key) override { m_labelKey = std::move(key); }
    const Text& GetHelp() const override { return m_helpKey; }
    void SetHelp(Text key) override { m_helpKey = std::move(key); }

    bool AddAbortMethod(IMethod& method) override;
    bool HasAbortMethods() const override;

    bool GetVisible() const override { return m_isInMenus; }
    void SetVisible(bool isInMenus) override { m_isInMenus = isInMenus; }

    Text GetUIProgID() const override { return m_uiProgId; }
    bool IsAbortMethodRun() const override { return m_runsAsAbortMethod; }
    void SetAbortMethodRun(bool runsAsAbortMethod) override { m_runsAsAbortMethod = runsAsAbortMethod; }

protected:
    // The parameter store that the device method reads and changes.
    enum class StoreChoice
    {
        Offline,
        Online,
        Active, // The store that IParameters::GetActiveVirtualMemory returns when the device method starts.
    };

    // Set `worksOnStoreCopy` if the device method must not change the parameter store.
    CMethodBase(CMethodEnvironment& environment, std::uint32_t id, Text name, Text labelKey, Text helpKey,
                bool worksOnStoreCopy, StoreChoice store);

    virtual CBuiltInLibraryBase& GetBuiltInFunctions() = 0;
    CMethodVariableVM& GetLocalVariables() const { return *m_localVariables; } // Valid only during a run.
    [[noreturn]] static void MethodAbort();

private:
    bool TryExecute(const Text& argument, Text& result); // Returns false if the device method fails or is cancelled.
    void ShowStartScreen();                              // Shows the help text and waits until the user clicks OK.
    IVirtualMemory& SelectOrCopyStore();
    void CreateStoreCopy(const IVirtualMemory& source);
    void RunAbortMethods();
    void RunAbortMethod(IMethod& method);

    CMethodEnvironment& m_environment;
    const std::uint32_t m_id;
    const Text m_name;
    Text m_labelKey;
    Text m_helpKey;
    const bool m_worksOnStoreCopy;
    const StoreChoice m_storeChoice;
    bool m_isInMenus = true;

    IMethod* m_caller = nullptr;
    Text m_uiProgId;
    bool m_runsAsAbortMethod = false;

    std::unique_ptr<CVirtualMemory> m_storeCopy; // Used only if m_worksOnStoreCopy is true.
    std::unique_ptr<CMethodVariableVM> m_localVariables;

    // Guards the members below. Each device method has its own mutex. To avoid deadlocks, lock the mutex of a device
    // method before the mutexes of its abort methods.
    mutable std::mutex m_abortMethodsMutex;
    std::vector<IMethod*> m_abortMethods;
    IMethod* m_runningAbortMethod = nullptr;
};
