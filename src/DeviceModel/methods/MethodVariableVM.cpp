#include "DeviceModel/methods/MethodVariableVM.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "platform/Format.h"

void CMethodVariableVM::AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id)
{
    if (!parameter) return;
    if (m_idsByName.try_emplace(parameter->GetName(), id).second)
        CVirtualMemory::AddParameter(std::move(parameter), id);
    else
        m_duplicateVariables.push_back(std::move(parameter));
}

const std::uint32_t* CMethodVariableVM::FindVariableId(std::u16string_view name) const
{
    const auto found = m_idsByName.find(name);
    if (found != m_idsByName.end()) return &found->second;
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Access violation!",
                                          Format(u"Local variable %s does not exist", name));
    return nullptr;
}

CParameterBase* CMethodVariableVM::GetLocalVariable(std::u16string_view name) const
{
    const std::uint32_t* const id = FindVariableId(name);
    return id ? GetParameter(*id) : nullptr;
}

CPrimitiveParameter* CMethodVariableVM::GetPrimitiveLocalVariable(std::u16string_view name) const
{
    const std::uint32_t* const id = FindVariableId(name);
    return id ? &GetPrimitiveParameter(*id) : nullptr;
}

CNumericParameter* CMethodVariableVM::GetNumericLocalVariable(std::u16string_view name) const
{
    const std::uint32_t* const id = FindVariableId(name);
    return id ? &GetNumericParameter(*id) : nullptr;
}
