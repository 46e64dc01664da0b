/*
 * Declares the exchange of selected offline store values with the frame application, with one
 * public call to choose them and two that write or read the parameter document.
 */
#pragma once

#include "DeviceModel/dataset/IExportService.h"
#include "platform/Xml.h"

#include <vector>

class CPrimitiveParameter;
class IAuditService;
class ICommonServices;
class IDTMNotification;
class IParameters;

class CHARTExportService final : public IExportService
{
public:
    /* Keeps only references, so the four objects must outlive this service. */
    CHARTExportService(ICommonServices& services, IParameters& parameters, IAuditService& audit,
                       IDTMNotification& notification)
        : m_services(services),
          m_parameters(parameters),
          m_audit(audit),
          m_notification(notification)
    {
    }

    bool AddExportedVariable(std::uint32_t parameter) override;
    void ExportVariables(const CDTMParameterDocument& document) override;
    void ImportVariables(const CDTMParameterDocument& document) override;

private:
    void ImportVariable(const XmlNode& variable);
    bool SetValueFromVariant(const XmlNode& variable, std::uint32_t parameter, Text& errorMessage);
    bool SetValueWithAudit(CPrimitiveParameter& parameter, std::u16string_view value, Text& errorMessage);
    void LogError(std::u16string_view message, std::u16string_view detail) const;

    ICommonServices& m_services;
    IParameters& m_parameters;
    IAuditService& m_audit;
    IDTMNotification& m_notification;
    /* Used by the export only. The import goes by the variables in the document and does not
       compare their ids with this list. */
    std::vector<std::uint32_t> m_exportedParameters;
};
