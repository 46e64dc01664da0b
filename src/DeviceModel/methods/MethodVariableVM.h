// The local variables of a running method. It creates them with a CParameterFactory, and finds them by their names.
#pragma once

#include "DeviceModel/parameters/ParameterBase.h"
#include "DeviceModel/parameters/VirtualMemory.h"

class ILocalVariableAccess
{
public:
    // Log an unknown name and answer null. The others throw if the variable is of another kind.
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

    void AddParameter(std::unique_ptr<CParameterBase> parameter,
                      std::uint32_t id) override; // The first of a name counts.

    CParameterBase* GetLocalVariable(std::u16string_view name) const override;
    CPrimitiveParameter* GetPrimitiveLocalVariable(std::u16string_view name) const override;
    CNumericParameter* GetNumericLocalVariable(std::u16string_view name) const override;

private:
    const std::uint32_t* FindId(std::u16string_view name) const;

    ICommonServices& m_services;
    std::map<Text, std::uint32_t, std::less<>> m_ids;
    std::vector<std::unique_ptr<CParameterBase>> m_namesakes; // Nobody finds them, but who created them may use them.
};
