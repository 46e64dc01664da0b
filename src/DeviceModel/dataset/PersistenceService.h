// Reads and writes the applied values of the stores. The document has this form:
//
//     <DeviceModel version="1">
//         <OnlineData>0102</OnlineData>
//         <OfflineData>0A</OfflineData>
//         <AdditionalData/>
//     </DeviceModel>
//
// Errors are logged and shown to the user. After an error, ReadFromXML ignores the rest of the document, and WriteToXML
// throws CBaseException, so that the caller does not save an empty document.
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

    // Remembers the current values in the stores as the initial values. If a data set was saved by a version with fewer
    // parameters, ReadFromXML uses the initial values for the missing parameters.
    void RememberInitialValues();

    IPersistence& GetPersistence() override { return *this; }
    void AddPersistence(IPersistence& object, const Text& name) override { m_objects.try_emplace(name, &object); }
    IPersistence* FindPersistence(std::u16string_view name) const override;

    void ReadFromXML(std::u16string_view xml) override;
    Text WriteToXML() const override;

    // Returns whether changes in the offline store have been applied since the last call to ResetDirty or ReadFromXML.
    bool IsDirty() const override;
    void ResetDirty() override;

private:
    void SaveParameterData(const XmlDocument& document) const;
    void SaveAdditionalData(const XmlDocument& document) const;
    CBinaryBuffer ReadValues(const XmlDocument& document, std::u16string_view path, std::uint32_t store);
    void ReadParameterData(const XmlDocument& document);
    void ReadAdditionalData(const XmlDocument& document);
    void ReportError(std::u16string_view message, std::u16string_view key) const;

    ICommonServices& m_services;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    std::map<std::uint32_t, CBinaryBuffer> m_initialValues; // The key is the id of the store.
    std::map<Text, IPersistence*, std::less<>> m_objects;
};
