#include "framework/channels/JobScanBase.h"

#include "framework/base/Logger.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IDTMNotification.h"

#include <algorithm>
#include <mutex>
#include <vector>

// Lets CancelScan() find a running scan, until Unregister() is called or this object is destroyed.
class CJobScanBase::ScanRegistration
{
public:
    explicit ScanRegistration(CJobScanBase& scan) : m_scan(scan)
    {
        const std::scoped_lock lock(GetMutex());
        GetRegisteredScans().push_back(&scan);
    }
    ScanRegistration(const ScanRegistration&) = delete;
    ScanRegistration& operator=(const ScanRegistration&) = delete;
    ~ScanRegistration() { Unregister(m_scan); }

    static void Unregister(const CJobScanBase& scan)
    {
        const std::scoped_lock lock(GetMutex());
        std::erase(GetRegisteredScans(), &scan);
    }

    // Guards the list of running scans. The mutex and the list are never destroyed, because threads may still be
    // running while the process exits.
    static std::mutex& GetMutex()
    {
        static std::mutex& mutex = *new std::mutex;
        return mutex;
    }

    // Returns the running scans of all DTMs. The caller must hold the mutex from GetMutex().
    static std::vector<CJobScanBase*>& GetRegisteredScans()
    {
        static std::vector<CJobScanBase*>& scans = *new std::vector<CJobScanBase*>;
        return scans;
    }

private:
    CJobScanBase& m_scan;
};

bool CJobScanBase::CancelScan(const IJobEnvironment& environment, std::u16string_view reference)
{
    const std::scoped_lock lock(ScanRegistration::GetMutex());
    const auto found = std::ranges::find_if(ScanRegistration::GetRegisteredScans(), [&](const CJobScanBase* scan) {
        return &scan->GetEnvironment() == &environment && scan->m_isCancelable && scan->m_scanReference == reference;
    });
    if (found == ScanRegistration::GetRegisteredScans().end()) return false;
    (*found)->m_isCanceled = true;
    return true;
}

void CJobScanBase::InitializeBase(std::u16string_view reference, std::u16string_view request, bool isCancelable)
{
    if (reference.empty()) throw CBaseException(u"CJobScanBase::InitializeBase", BaseErrorCode::InvalidArgument);
    m_scanReference = reference;
    m_isCancelable = isCancelable;
    if (!request.empty()) ParseScanRequest(request);
}

void CJobScanBase::ParseScanRequest(std::u16string_view request)
{
    const XmlDocument document = GetXMLLoader().LoadFromString(request, true);
    m_busCategory = CXMLUtilities::GetNodeValue(document, u"//@fdt:busCategory");
    m_mode = TextToScanMode(CXMLUtilities::GetNodeValue(document, u"//@scanMode"));
    for (const XmlNode& range : document.Select(u"//BusAddressRange")) {
        m_addressRanges.push_back({CXMLUtilities::GetNodeValue(range, u"./@busAddressBegin", true),
                                   CXMLUtilities::GetNodeValue(range, u"./@busAddressEnd")});
    }
}

void CJobScanBase::Execute()
{
    const ScanRegistration running(*this);
    constexpr auto here = u"CJobScanBase::Execute";
    try {
        if (!m_notification) throw CBaseException(here, BaseErrorCode::NotInitialized);
        DoExecute();
    } catch (...) {
        if (IsCanceled()) return;
        const CBaseException error(here, BaseErrorCode::ScanFailed);
        if (m_notification) m_notification->SignalError(error.GetErrorText());
        GetLogger().Log(LogLevel::Error, {}, error.GetLocation(), error.GetErrorText());
        Finish(m_mode == ScanMode::Unspecified
                   ? u"<?xml version='1.0' ?><TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'/>"
                   : u"");
    }
}

void CJobScanBase::Finish(std::u16string_view response)
{
    ScanRegistration::Unregister(*this); // From now on, the scan cannot be cancelled.
    if (IsCanceled()) return;
    m_response = response;
    QueueAnswer();
}

void CJobScanBase::SendResponse()
{
    if (m_notification) m_notification->SignalScanResponse(m_scanReference, m_response);
}
