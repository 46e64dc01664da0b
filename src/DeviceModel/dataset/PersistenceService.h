// Saves the parameter values as XML and loads them again. Changes that the user has not applied yet are not saved.
// Example:
//
//     <DeviceModel version="1">
//         <OnlineData>0102</OnlineData>
//         <OfflineData>0A</OfflineData>
//         <AdditionalData/>
//     </DeviceModel>
#pragma once

#include "DeviceModel/dataset/IPersistenceService.h"
#include "DeviceModel/parameters/BinaryBuffer.h"
#include "framework/data/IPersistence.h"

#include <map>

class ICommonServices;
class IDTMNotification;
class IParameters;
class XmlDocument;

class CPersistenceService final : public IPersistenceService, public IPersistence
{
public:
    CPersistenceService(ICommonServices& services, IParameters& parameters, IDTMNotification& notification)
        : m_services(services),
          m_parameters(parameters),
          m_notification(notification)
    {
    }

    // Call this after all parameters have been initialized. ReadFromXML uses the initial values for missing parameters.
    void RememberInitialValues();

    IPersistence& GetPersistence() override { return *this; }
    void AddPersistence(IPersistence& object, const Text& name) override
    {
        m_additionalObjects.try_emplace(name, &object);
    }
    IPersistence* FindPersistence(std::u16string_view name) const override;

    // If the document is invalid, shows an error to the user. Values read before the error are kept.
    void ReadFromXML(std::u16string_view xml) override;
    Text WriteToXML() const override; // Throws CBaseException on errors.

    // Returns true if the offline store contains applied changes that have not been saved yet. Ignores values that were
    // uploaded from the device.
    bool IsDirty() const override;
    void ResetDirty() override;

private:
    void SaveParameterData(const XmlDocument& document) const;
    void SaveAdditionalData(const XmlDocument& document) const;
    CBinaryBuffer ReadStoreValues(const XmlDocument& document, std::u16string_view path, std::uint32_t store);
    void ReadParameterData(const XmlDocument& document);
    void ReadAdditionalData(const XmlDocument& document);
    void ReportError(std::u16string_view logMessage, std::u16string_view userMessageKey) const;

    ICommonServices& m_services;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    std::map<std::uint32_t, CBinaryBuffer> m_initialValues; // Keyed by store id.
    std::map<Text, IPersistence*, std::less<>> m_additionalObjects;
};
