// The base class of all device methods. Run() first shows a start page that explains the method to the user, and then
// calls Execute(), which contains the steps of the method. If Execute() throws an exception, the abort methods run.
//
// There is no start page if the method runs without a user interface or as an abort method.
#pragma once

#include "DeviceModel/methods/BuiltInLibraryBase.h"
#include "DeviceModel/methods/IMethod.h"
#include "DeviceModel/methods/MethodVariableVM.h"

class CMethodBase : public IMethod
{
public:
    void PrepareRun() override { GetLibrary().ConsumeAbortRequest(); }
    Text Run(const Text& argument, std::u16string_view progId, IMethod* caller) override;
    void Abort() override;
    void SetResponse(const Text& response) override;

    IMethod* GetCaller() const override { return m_caller; }
    IMethod* GetRunningSubMethod() const override;

    std::uint32_t GetID() const override { return m_id; }
    const Text& GetName() const override { return m_name; }
    const Text& GetLabel() const override { return m_label; }
    void SetLabel(Text key) override { m_label = std::move(key); }
    const Text& GetHelp() const override { return m_help; }
    void SetHelp(Text key) override { m_help = std::move(key); }

    bool AddAbortMethod(IMethod& method) override;
    bool HasAbortMethods() const override;

    bool GetVisible() const override { return m_isVisible; }
    void SetVisible(bool visible) override { m_isVisible = visible; }

    Text GetUIProgID() const override { return m_progId; }
    bool IsAbortMethodRun() const override { return m_isAbortMethodRun; }
    void SetAbortMethodRun(bool isAbortMethodRun) override { m_isAbortMethodRun = isAbortMethodRun; }

protected:
    enum class StoreChoice // Selects the parameter store that the built-in functions of the method use.
    {
        Offline,
        Online,
        Active, // The store that is active when the method starts.
    };

    // If `usesWorkingCopy` is true, the method uses a copy of the store, so the store itself does not change. The copy
    // is created at the start of each run.
    CMethodBase(CMethodEnvironment& environment, std::uint32_t id, Text name, Text label, Text help,
                bool usesWorkingCopy, StoreChoice store);

    virtual CBuiltInLibraryBase& GetLibrary() = 0;
    CMethodVariableVM& GetLocalVariables() const { return *m_variables; } // Valid only during a run.
    [[noreturn]] static void MethodAbort();

private:
    bool ExecuteBody(const Text& argument, Text& result); // Returns false if the method was cancelled or has failed.
    void ShowStartScreen();
    IVirtualMemory& GetStoreForRun();
    void CreateWorkingCopy(const IVirtualMemory& source);
    void RunAbortMethods();
    void RunAbortMethod(IMethod& method);

    CMethodEnvironment& m_environment;
    const std::uint32_t m_id;
    const Text m_name;
    Text m_label;
    Text m_help;
    const bool m_usesWorkingCopy;
    const StoreChoice m_storeChoice;
    bool m_isVisible = true;

    // The state of the current run.
    IMethod* m_caller = nullptr;
    Text m_progId;
    bool m_isAbortMethodRun = false;               // Applies to the next run (see IMethod).
    std::unique_ptr<CVirtualMemory> m_workingCopy; // Replaced at the start of the next run.
    std::unique_ptr<CMethodVariableVM> m_variables;

    // Guards the members below. If a thread locks this mutex and that of an abort method, it must lock this one first.
    mutable std::mutex m_mutex;
    std::vector<IMethod*> m_abortMethods;

    // The abort method that is running now, or null. It receives all abort requests and all responses of the user.
    IMethod* m_runningSubMethod = nullptr;
};
