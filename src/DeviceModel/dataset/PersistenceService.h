// Writes and reads a document
//
//     <DeviceModel
//     version="1"><OnlineData>0102</OnlineData><OfflineData>0A</OfflineData><AdditionalData/></DeviceModel>
//
// with the applied values of the stores. A failure is logged and shown to the user. Reading then goes on without the
// rest of the document; writing throws, so that nobody takes an empty text for the values.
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

    // The values that the stores have now are those of a new data set. A stored one may come from a version with fewer
    // parameters; then the others get these.
    void KeepInitialValues();

    IPersistence& GetPersistence() override { return *this; }
    void AddPersistence(IPersistence& object, const Text& name) override { m_objects.try_emplace(name, &object); }
    IPersistence* FindPersistence(std::u16string_view name) const override;

    void ReadFromXML(std::u16string_view xml) override;
    Text WriteToXML() const override;

    // Whether changes in the offline store were applied since.
    bool IsDirty() const override;
    void ResetDirty() override;

private:
    void SaveParameterData(const XmlDocument& document) const;
    void SaveAdditionalData(const XmlDocument& document) const;
    CBinaryBuffer ReadValues(const XmlDocument& document, std::u16string_view path, std::uint32_t store);
    void ReadParameterData(const XmlDocument& document);
    void ReadAdditionalData(const XmlDocument& document);
    void Report(std::u16string_view message, std::u16string_view key) const;

    ICommonServices& m_services;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    std::map<std::uint32_t, CBinaryBuffer> m_initialValues; // By store.
    std::map<Text, IPersistence*, std::less<>> m_objects;
};
