// The base class of all methods. Shows a start page that tells the user what the method does, and then runs the body of
// the method. If the body ends early for any reason, the abort methods run. Abort methods and methods that run without
// a user interface have no start page.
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
    enum class Store // The parameter store that the built-in functions use.
    {
        Offline,
        Online,
        Active, // The store that is active at the start of the run.
    };

    // If `usesWorkingCopy` is true, the method works on a copy of the store, which is created at the start of each run.
    CMethodBase(CMethodEnvironment& environment, std::uint32_t id, Text name, Text label, Text help,
                bool usesWorkingCopy, Store store);

    virtual CBuiltInLibraryBase& GetLibrary() = 0;
    CMethodVariableVM& GetLocalVariables() const { return *m_variables; } // Valid only during a run.
    [[noreturn]] static void MethodAbort();

private:
    bool ExecuteBody(const Text& argument, Text& result); // Returns false if the method has ended early.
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
    const Store m_storeChoice;
    bool m_isVisible = true;

    // The state of the current run.
    IMethod* m_caller = nullptr;
    Text m_progId;
    bool m_isAbortMethodRun = false;
    std::unique_ptr<CVirtualMemory> m_workingCopy; // Replaced at the start of the next run.
    std::unique_ptr<CMethodVariableVM> m_variables;

    mutable std::mutex m_mutex; // Guards the members below. Must be locked before the mutex of an abort method.
    std::vector<IMethod*> m_abortMethods;

    // The running abort method, or null. Aborts and responses are passed on to the running abort method.
    IMethod* m_runningSubMethod = nullptr;
};
