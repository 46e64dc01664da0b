/*
 * Saves the online and offline values and the data of additional objects as one XML document, and
 * loads them again. The values are stored as hex text of a whole buffer, so the position of a
 * parameter in its buffer is part of the format. RememberInitialValues has to run before a load,
 * because ReadStoreValues completes short buffers from those values. Saving passes an exception on
 * after reporting it, while loading only reports it.
 */
#include "DeviceModel/dataset/PersistenceService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "common/Conversions.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IDTMNotification.h"

// Compared for equality when loading, so raising it makes ReadFromXML reject all documents saved
// before.
static constexpr std::uint32_t c_dataVersion = 1;

IPersistence* CPersistenceService::FindPersistence(std::u16string_view name) const
{
    const auto found = m_additionalObjects.find(name);
    return found == m_additionalObjects.end() ? nullptr : found->second;
}

bool CPersistenceService::IsDirty() const
{
    // Only the offline store counts; the online store and the additional objects are not asked.
    return m_parameters.GetVirtualMemory(c_offlineStoreId).GetBufferAdministration().WasBeforeImageApplied();
}

void CPersistenceService::ResetDirty()
{
    m_parameters.GetVirtualMemory(c_offlineStoreId).GetBufferAdministration().ResetBeforeImageApplied();
}

void CPersistenceService::RememberInitialValues()
{
    for (const std::uint32_t store : {c_onlineStoreId, c_offlineStoreId})
        m_initialValues[store] = m_parameters.GetVirtualMemory(store).GetBuffer(false);
}

Text CPersistenceService::WriteToXML() const
try {
    // The three empty elements must be there from the start, because the save functions look them
    // up by path and only fill them.
    const XmlDocument document = GetXMLLoader().LoadFromString(
        u"<?xml version='1.0'?><DeviceModel version='" + CConversions::ulong_to_string(c_dataVersion) +
            u"'><OnlineData/><OfflineData/><AdditionalData/></DeviceModel>",
        false);
    SaveParameterData(document);
    SaveAdditionalData(document);
    return document.ToXml();
} catch (...) {
    const CBaseException error = GetCaughtException(u"CPersistenceService::WriteToXML");
    ReportError(u"Error during saving Device Model data.", u"PERSISTENCE_SERVICE_ERROR_SAVING_DATA");
    throw error;
}

void CPersistenceService::SaveParameterData(const XmlDocument& document) const
{
    // One lock covers both stores, so that the two saved buffers belong to the same moment.
    const std::scoped_lock lock(*m_parameters.GetLock());
    const auto save = [&](std::u16string_view path, std::uint32_t store) {
        const Text values = m_parameters.GetVirtualMemory(store).GetBuffer(false).ToHexString();
        if (!values.empty()) document.SelectOne(path).SetText(values);
    };
    save(u"/DeviceModel/OnlineData", c_onlineStoreId);
    save(u"/DeviceModel/OfflineData", c_offlineStoreId);
}

void CPersistenceService::SaveAdditionalData(const XmlDocument& document) const
try {
    const XmlNode records = document.SelectOne(u"/DeviceModel/AdditionalData");
    // The name serves as both element and attribute name. ReadAdditionalData relies on that to
    // find the object and its data.
    for (const auto& [name, object] : m_additionalObjects)
        records.Append(XmlNode::CreateElement(name)).SetAttribute(name, object->WriteToXML());
} catch (...) {
    RethrowException(u"CPersistenceService::SaveAdditionalData");
}

void CPersistenceService::ReadFromXML(std::u16string_view xml)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false);
    // Checked before anything is changed, so a mismatch leaves both stores as they were.
    if (CConversions::to_ulong(CXMLUtilities::GetAttributeValue(document, u"/DeviceModel", u"version")) !=
        c_dataVersion)
        return ReportError(u"Error during loading Device Model data: data version mismatch or invalid data!",
                           u"PERSISTENCE_SERVICE_ERROR_DATA_VERSION_MISMATCH");
    ReadParameterData(document);
    ReadAdditionalData(document);
    // Repeats the reset from ReadParameterData, so that changes applied while the additional
    // objects load do not count as unsaved.
    ResetDirty();
} catch (...) {
    ReportError(u"Error during loading Device Model data.", u"PERSISTENCE_SERVICE_ERROR_LOADING_DATA");
}

CBinaryBuffer CPersistenceService::ReadStoreValues(const XmlDocument& document, std::u16string_view path,
                                                   std::uint32_t store)
{
    const XmlNode node = document.SelectOne(path);
    if (!node) throw CBaseException(u"CPersistenceService::ReadParameterData", BaseErrorCode::InvalidXPath, path);
    CBinaryBuffer values;
    values.SetFromHexString(node.InnerText(), false);
    const CBinaryBuffer& initial = m_initialValues[store];
    // With 40 saved and 48 initial bytes, the 8 bytes from offset 40 on are appended. This works
    // only if new parameters are placed at the end of the buffer. A buffer that is long enough is
    // returned unchanged.
    const std::uint32_t size = values.GetSize();
    // An older DTM version may have saved fewer parameters. Use the initial values for the others.
    if (size < initial.GetSize()) values.AppendBytes({initial.GetData() + size, initial.GetSize() - size});
    return values;
}

void CPersistenceService::ReadParameterData(const XmlDocument& document)
{
    const std::scoped_lock lock(*m_parameters.GetLock());
    IVirtualMemory& online = m_parameters.GetVirtualMemory(c_onlineStoreId);
    online.SetBuffer(ReadStoreValues(document, u"/DeviceModel/OnlineData", c_onlineStoreId));
    online.NotifyAllObservers();

    IVirtualMemory& offline = m_parameters.GetVirtualMemory(c_offlineStoreId);
    IParameterBufferAdministration& buffers = offline.GetBufferAdministration();
    buffers.CopyBufferFrom(ReadStoreValues(document, u"/DeviceModel/OfflineData", c_offlineStoreId));
    offline.NotifyAllObservers();
    // The reset comes after this call, so that IsDirty does not report the load itself as a
    // change.
    buffers.ApplyBeforeImage();
    buffers.ResetBeforeImageApplied();
}

void CPersistenceService::ReadAdditionalData(const XmlDocument& document)
try {
    // Entries without a registered object are skipped, and an object without an entry is not
    // called.
    for (const XmlNode& node : document.Select(u"/DeviceModel/AdditionalData/*"))
        if (IPersistence* const object = FindPersistence(node.Name()))
            object->ReadFromXML(CXMLUtilities::GetAttributeValue(node, {}, node.Name()));
} catch (...) {
    RethrowException(u"CPersistenceService::ReadAdditionalData");
}

void CPersistenceService::ReportError(std::u16string_view logMessage, std::u16string_view userMessageKey) const
{
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, logMessage, {});
    m_notification.SignalError(GetLanguageText(userMessageKey));
}
