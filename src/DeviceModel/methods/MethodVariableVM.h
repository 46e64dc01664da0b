// Stores the local variables of a running device method. Each variable is a parameter, which the device method creates
// with CParameterFactory and looks up by name.
#pragma once

#include "DeviceModel/parameters/ParameterBase.h"
#include "DeviceModel/parameters/VirtualMemory.h"

class ILocalVariableAccess
{
public:
    // Logs an error and returns null if no variable has this name.
    virtual CParameterBase* GetLocalVariable(std::u16string_view name) const = 0;

    // GetPrimitiveLocalVariable and GetNumericLocalVariable return null if the name is unknown, and throw an exception
    // if the variable has a different type.
    virtual CPrimitiveParameter* GetPrimitiveLocalVariable(std::u16string_view name) const = 0;
    virtual CNumericParameter* GetNumericLocalVariable(std::u16string_view name) const = 0;

protected:
    ~ILocalVariableAccess() = default;
};

class CMethodVariableVM final : public CVirtualMemory, public ILocalVariableAccess
{
public:
    CMethodVariableVM(ICommonServices& services, Text name, bool isOnline)
        : CVirtualMemory(services, std::move(name), isOnline),
          m_services(services)
    {
    }

    // If several variables have the same name, GetLocalVariable returns the first one.
    void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) override;

    CParameterBase* GetLocalVariable(std::u16string_view name) const override;
    CPrimitiveParameter* GetPrimitiveLocalVariable(std::u16string_view name) const override;
    CNumericParameter* GetNumericLocalVariable(std::u16string_view name) const override;

private:
    const std::uint32_t* FindVariableId(std::u16string_view name) const;

    ICommonServices& m_services;
    std::map<Text, std::uint32_t, std::less<>> m_idsByName;

    // Variables whose name was already taken. No one can look them up, but the code that created them may still have a
    // pointer to them.
    std::vector<std::unique_ptr<CParameterBase>> m_duplicateVariables;
};
