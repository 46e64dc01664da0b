// Saves and loads the parameter values in the online and the offline store. Changes that the user has not applied yet
// are not saved. The document has this form:
//
//     <DeviceModel version="1">
//         <OnlineData>0102</OnlineData>
//         <OfflineData>0A</OfflineData>
//         <AdditionalData/>
//     </DeviceModel>
//
// All errors are logged and shown to the user. If ReadFromXML encounters an error, it ignores the rest of the document.
// If WriteToXML encounters an error, it throws CBaseException, so that the caller does not save an empty document.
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

    // Must be called after all parameters have been created, while they still have their initial values. A document
    // that was saved by an older version may lack some parameters. ReadFromXML sets them to their initial values.
    void RememberInitialValues();

    IPersistence& GetPersistence() override { return *this; }
    void AddPersistence(IPersistence& object, const Text& name) override
    {
        m_additionalObjects.try_emplace(name, &object);
    }
    IPersistence* FindPersistence(std::u16string_view name) const override;

    void ReadFromXML(std::u16string_view xml) override;
    Text WriteToXML() const override;

    // Returns true if a value in the offline store has changed since the last call to ResetDirty or ReadFromXML.
    // Changes count only after the user has applied them.
    bool IsDirty() const override;
    void ResetDirty() override;

private:
    void SaveParameterData(const XmlDocument& document) const;
    void SaveAdditionalData(const XmlDocument& document) const;
    CBinaryBuffer ReadStoreValues(const XmlDocument& document, std::u16string_view path, std::uint32_t store);
    void ReadParameterData(const XmlDocument& document);
    void ReadAdditionalData(const XmlDocument& document);
    void ReportError(std::u16string_view message, std::u16string_view key) const;

    ICommonServices& m_services;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    std::map<std::uint32_t, CBinaryBuffer> m_initialValues; // The key is the id of the store.
    std::map<Text, IPersistence*, std::less<>> m_additionalObjects;
};
