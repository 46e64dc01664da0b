/*
 * Searches one loop for an instrument and answers with XML in one of two formats: a TopologyScan
 * if the scan mode is unspecified, otherwise a list of scan identifications. DoExecute() runs
 * ScanLoop(), which updates the instrument list, reads it back and builds the result from the
 * first instrument. During the update, CFdtScanCallback passes the progress on and records a
 * failure, which ScanLoop() turns into an exception. DoExecute() catches exceptions, signals the
 * failure and calls Drop() to send a result without an instrument.
 */
#include "DtmJobs/HARTScanJob.h"

#include "core/IProgressCallback.h"
#include "core/MuxKX20Communication.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLUtilities.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/frame/IDTMNotification.h"

namespace {

// Forwards the progress of the scan to the frame application, and remembers whether the scan failed.
class CFdtScanCallback final : public IProgressCallback
{
public:
    explicit CFdtScanCallback(IDTMNotification& notification) : m_notification(notification) {}

    void ReportProgress(const Text& text, std::int32_t percent) override
    {
        // The last argument is true while the scan is running and false in the calls that end it.
        m_notification.SignalProgress(text, static_cast<std::int16_t>(percent), true);
    }
    void ReportCancelled(const Text& text) override
    {
        m_notification.SignalProgress(text, 100, false);
        // A cancelled scan also counts as failed, so ScanLoop() has to check for cancellation
        // before it asks HasFailed().
        m_hasFailed = true;
    }
    void ReportFinished(const Text& text, bool hasSucceeded) override
    {
        m_notification.SignalProgress(text, 100, false);
        // Uses |= so that a later success cannot clear a failure that was already recorded.
        m_hasFailed |= !hasSucceeded;
    }

    bool HasFailed() const { return m_hasFailed; }

private:
    IDTMNotification& m_notification;
    bool m_hasFailed = false;
};

// The content is inserted unchanged, so it must already be valid XML. It can use the namespace
// prefixes declared here. Empty content gives a result without an instrument.
Text WrapInTopologyScan(const Text& content)
{
    return u"<?xml version='1.0'?><TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml' "
           u"xmlns:fdthart='x-schema:FDTHARTCommunicationSchema.xml' "
           u"xmlns:dtminfo='x-schema:DTMInformationSchema.xml' "
           u"xmlns:fdthartdevice='x-schema:DTMHARTDeviceSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>" +
           content + u"</TopologyScan>";
}

// The polling address is reported as the short address, and the sub device type is left empty for
// every instrument.
Text BuildTopologyScan(const InstrumentIdentity& device)
{
    return WrapInTopologyScan(u"<fdthartdevice:HARTDevice" +
                              FormatXmlAttribute(u"fdthart:manufacturerId", device.address.manufacturerId) +
                              FormatXmlAttribute(u"fdthart:deviceTypeId", device.address.deviceTypeId) +
                              FormatXmlAttribute(u"fdt:subDeviceType", u"") +
                              FormatXmlAttribute(u"fdthart:shortAddress", device.pollingAddress) +
                              FormatXmlAttribute(u"fdt:tag", device.tag) + u"/>");
}

// `resultState` is "final" for a completed scan, even if nothing was found, and "error" when
// Drop() sends the result.
Text WrapInScanIdentifications(std::u16string_view resultState, const Text& content)
{
    return u"<FDT xmlns:DevScanId='x-schema:FDTHARTScanIdentSchema.xml' "
           u"xmlns:hartident='x-schema:FDTHARTIdentSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
           u"<DevScanId:ScanIdentifications" +
           FormatXmlAttribute(u"fdt:busCategory", c_hartProtocolId) + FormatXmlAttribute(u"resultState", resultState) +
           u">" + content + u"</DevScanId:ScanIdentifications></FDT>";
}

Text BuildScanIdentification(const InstrumentIdentity& device)
{
    Text xml = u"<DevScanId:ScanIdentification configuredState=\"configuredAndPhysicallyAvailable\">";
    // Writes each value as an element of its own with a single attribute. The tag, for example,
    // becomes the element DevScanId:IdTag with the attribute hartident:tag. The value parameter is
    // generic because both numbers and texts are passed.
    const auto add = [&xml](std::u16string_view element, std::u16string_view attribute, const auto& value) {
        xml += u"<DevScanId:" + Text(element) + FormatXmlAttribute(u"hartident:" + Text(attribute), value) + u"/>";
    };
    add(u"IdAddress", u"shortAddress", device.pollingAddress);
    add(u"IdBusProtocol", u"busProtocol", u"HART");
    add(u"IdBusProtocolVersion", u"universalCommandRevisionLevel", device.universalCommandRevision);
    add(u"IdManufacturer", u"manufacturerIdentificationCode", device.address.manufacturerId);
    add(u"IdTypeID", u"deviceTypeID", device.address.deviceTypeId);
    add(u"IdSoftwareRevision", u"softwareRevision", device.softwareRevision);
    add(u"IdHardwareRevision", u"hardwareRevision", device.hardwareRevision);
    add(u"IdTag", u"tag", device.tag);
    add(u"IdSerialNumber", u"deviceID", device.deviceId);
    add(u"DeviceCommandRevisionLevel", u"deviceCommandRevisionLevel", device.deviceRevision);
    add(u"DeviceFlag", u"deviceFlag", device.deviceFlags);
    return WrapInScanIdentifications(u"final", xml + u"</DevScanId:ScanIdentification>");
}

} // namespace

void CHARTScanJob::Initialize(std::u16string_view reference, std::u16string_view request, std::int32_t loop)
{
    m_loop = loop;
    InitializeBase(reference, request, true);
}

void CHARTScanJob::SignalScanEnd(std::u16string_view textKey) const
{
    m_notification.SignalProgress(GetLanguageText(textKey), 100, false);
}

void CHARTScanJob::DoExecute()
{
    try {
        ScanLoop();
    } catch (...) {
        LogException(GetDTMTag());
        SignalScanEnd(u"scan_failed");
        Drop();
    }
}

// The topology format has no field for the state, so there a dropped scan looks the same as a loop
// without an instrument. The other format tells them apart by "error" and "final".
void CHARTScanJob::Drop()
{
    Finish(GetScanMode() == ScanMode::Unspecified ? WrapInTopologyScan({}) : WrapInScanIdentifications(u"error", {}));
}

void CHARTScanJob::ScanLoop()
{
    constexpr auto here = u"CHARTScanJob::Scan";
    if (!m_communication.IsAllowedMuxConnectedCached()) {
        m_communication.SignalError(u"mux_not_supported");
        throw CBaseException(here, BaseErrorCode::NotConnected);
    }
    CFdtScanCallback callback(m_notification);
    // The first argument lets the update ask whether the job has been cancelled. `callback` is a
    // local object, so its address must not be used after this function returns.
    m_communication.UpdateInstrumentList([this] { return IsCanceled(); }, m_loop, &callback, false);
    // This check comes first because a cancelled scan may also have set the failure flag, and
    // would then be reported as "scan_failed".
    if (IsCanceled()) return SignalScanEnd(u"scan_cancelled");
    if (callback.HasFailed()) throw CBaseException(here, BaseErrorCode::ScanFailed);

    const auto found = m_communication.GetDeviceInfos(m_loop);
    // An empty list is not an error: the scan succeeded, and the result simply contains no
    // instrument.
    if (GetScanMode() == ScanMode::Unspecified)
        Finish(found.empty() ? WrapInTopologyScan({}) : BuildTopologyScan(*found.front()));
    else
        Finish(found.empty() ? WrapInScanIdentifications(u"final", {}) : BuildScanIdentification(*found.front()));
    SignalScanEnd(u"scan_succeeded");
}
