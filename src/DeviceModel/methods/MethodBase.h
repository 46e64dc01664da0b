// Runs the body of a method, after a page that tells the user what it does. Whatever ends the body early, its abort
// methods follow.
#pragma once

#include "DeviceModel/methods/BuiltInLibraryBase.h"
#include "DeviceModel/methods/IMethod.h"
#include "DeviceModel/methods/MethodVariableVM.h"

class CMethodBase : public IMethod
{
public:
    void BeginRun() override { GetLibrary().TakeAbort(); }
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
    enum class Store // That the built-ins work on.
    {
        Offline,
        Online,
        Active, // Whichever is at the start of the run.
    };

    // A working copy is a store of its own, with the values that the chosen one has at the start.
    CMethodBase(CMethodEnvironment& environment, std::uint32_t id, Text name, Text label, Text help,
                bool usesWorkingCopy, Store store);

    virtual CBuiltInLibraryBase& GetLibrary() = 0;
    CMethodVariableVM& GetLocalVariables() const { return *m_variables; } // While it runs.
    [[noreturn]] static void MethodAbort();

private:
    bool RunToItsEnd(const Text& argument, Text& result); // False if it ended early.
    void ShowStartScreen();
    IVirtualMemory& ChooseStore();
    void CopyStore(const IVirtualMemory& source);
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

    // Of the run.
    IMethod* m_caller = nullptr;
    Text m_progId;
    bool m_isAbortMethodRun = false;
    std::unique_ptr<CVirtualMemory> m_workingCopy; // Until the next one.
    std::unique_ptr<CMethodVariableVM> m_variables;

    mutable std::mutex m_mutex; // Guards the next two. It comes before the lock of an abort method.
    std::vector<IMethod*> m_abortMethods;
    IMethod* m_runningSubMethod = nullptr; // An abort method, which gets aborts and answers instead of this one.
};
