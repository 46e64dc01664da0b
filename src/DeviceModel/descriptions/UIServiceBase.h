// The base class of the UI services. Derived classes provide the layouts of the views.
#pragma once

#include "DeviceModel/descriptions/IUIService.h"
#include "DeviceModel/descriptions/ViewBuilder.h"

#include <functional>

class IAuditService;
class ICommonServices;
class IParameters;

class CUIServiceBase : public IUIService
{
public:
    // `operations` is null if there are no device methods.
    CUIServiceBase(IParameters& parameters, ICommonServices& services, IAuditService& audit,
                   const IOperations* operations);

    Text GetViewData(std::uint32_t storeId, std::u16string_view controlListXml) override;
    Text GetViewData(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                     std::uint32_t viewId) override;
    Text GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId, ParameterControlType& type) override;
    Text GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId) override;
    Text SetEngineeringValue(std::uint32_t storeId, std::uint32_t parameterId, std::u16string_view value) override;
    void SetParameterDescriptionBuilder(std::unique_ptr<IParameterDescriptionBuilder> builder) override;
    void ExecutePreEditActions(std::uint32_t storeId, std::u16string_view layoutXml, std::uint32_t viewId) override;
    void ExecutePreEditActions(std::uint32_t storeId, std::u16string_view controlListXml) override;
    void ExecutePostEditAction(std::uint32_t storeId, std::uint32_t parameterId) override;
    void SetBrandingManager(const CBrandingManager* branding) override { m_brandingManager = branding; }
    void SetMaxValueAge(std::uint32_t seconds) override;

protected:
    void LogError(std::u16string_view message, std::u16string_view detail = {}) const;

    IParameters& m_parameters;
    ICommonServices& m_services;
    const IOperations* const m_methodRunner;
    const CBrandingManager* m_brandingManager = nullptr;

private:
    Text StoreEnteredValue(std::uint32_t storeId, std::uint32_t parameterId, std::u16string_view value);
    void ExecutePreEditAction(std::uint32_t storeId, std::u16string_view tag);

    IAuditService& m_audit;

    // If this is null, all parameter descriptions are empty.
    std::unique_ptr<IParameterDescriptionBuilder> m_descriptionBuilder;
    CViewBuilder m_viewBuilder;
};
