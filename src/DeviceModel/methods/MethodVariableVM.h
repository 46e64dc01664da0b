// The store for the local variables of a device method.
#pragma once

#include "DeviceModel/parameters/ParameterBase.h"
#include "DeviceModel/parameters/VirtualMemory.h"

class ILocalVariableAccess
{
public:
    // These functions return null if the variable does not exist, and throw an exception if it has a different type.
    virtual CParameterBase* GetLocalVariable(std::u16string_view name) const = 0;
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

    // Adds a local variable. If several variables have the same name, GetLocalVariable returns the one added first.
    void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) override;

    CParameterBase* GetLocalVariable(std::u16string_view name) const override;
    CPrimitiveParameter* GetPrimitiveLocalVariable(std::u16string_view name) const override;
    CNumericParameter* GetNumericLocalVariable(std::u16string_view name) const override;

private:
    const std::uint32_t* FindVariableId(std::u16string_view name) const;

    ICommonServices& m_services;
    std::map<Text, std::uint32_t, std::less<>> m_idsByName;

    // Variables whose name was already taken. Kept because other code may have pointers to them.
    std::vector<std::unique_ptr<CParameterBase>> m_duplicateVariables;
};
