// Forwards a DTM's notifications to its frame application through COM.
#pragma once

#include "framework/base/SourceLocation.h"
#include "framework/frame/FrameEventQueue.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Bstr.h"
#include "platform/Result.h"

#include <mutex>
#include <type_traits>
#include <vector>

class CFunctionManager;
class FrameInterfaces;
class IDTMStatus;
class IUIManager;
struct IDtmEvents;
struct IExplorerEvents;

class FrameNotifier final : public IDTMNotification
{
public:
    FrameNotifier(const FrameInterfaces& frameInterfaces, IDTMStatus& status, IUIManager& userInterfaces,
                  CFunctionManager& functions)
        : m_frameInterfaces(frameInterfaces),
          m_status(status),
          m_userInterfaces(userInterfaces),
          m_functions(functions)
    {
    }

    // Sends the frame application the errors that occurred before the DTM was connected to it.
    void SignalEarlyErrors();

    // Call OpenEventQueue() and CloseEventQueue() on the DTM's thread.
    void OpenEventQueue(IUnknown& dtm) { m_eventQueue.Open(dtm); }
    void CloseEventQueue() { m_eventQueue.Close(); }

    void WaitUntilFrameNotified(std::chrono::milliseconds timeout) { m_eventQueue.WaitUntilFrameNotified(timeout); }

    void SignalParameterChanged() override;
    bool SignalSaveRequest() override;
    void SignalFunctionChanged() override;
    void SignalFunctionFinished(std::u16string_view invokeId, bool success) override;
    void SingalApplicationClosed(std::u16string_view invokeId) override;
    void SignalPreparedToRelease() override;
    void SignalScanResponse(std::u16string_view scanReference, std::u16string_view response) override;
    void SignalError(std::u16string_view message) override;
    void SignalOnlineStateChanged(bool isOnline) override;
    void SignalPreparedToReleaseCommunication() override;
    void SignalProgress(std::u16string_view title, std::int16_t percent, bool showProgress) override;
    void SignalUploadFinished(std::u16string_view invokeId, bool success) override;
    void SignalDownloadFinished(std::u16string_view invokeId, bool success) override;
    void SignalPrint(std::int32_t functionId, bool checkPrintable) override;
    bool SignalAuditTrailTransaction(bool start) override;
    void SignalAuditTrailEvent(std::u16string_view eventDocument) override;
    void SignalExplorerEvent1(std::u16string_view first, std::u16string_view second) override;
    void SignalExplorerEvent4(std::u16string_view first, std::u16string_view second) override;
    void SignalExplorerEvent3(std::u16string_view first, std::u16string_view second) override;

private:
    void SendScanResponse(std::u16string_view scanReference, std::u16string_view response) const;
    template <typename... Parameters>
    void CallDtmEvents(const SourceLocation& here, std::u16string_view failure,
                       HRESULT (IDtmEvents::*event)(Parameters...),
                       std::type_identity_t<Parameters>... arguments) const;
    void NotifyExplorerView(HRESULT (IExplorerEvents::*event)(BSTR, BSTR), std::u16string_view first,
                            std::u16string_view second) const;
    void MarkDataSetEqualToDevice() const;
    Bstr GetSystemTag() const;
    void LogFailure(const SourceLocation& here, std::u16string_view failure, HRESULT result) const;

    const FrameInterfaces& m_frameInterfaces;
    IDTMStatus& m_status;
    IUIManager& m_userInterfaces;
    CFunctionManager& m_functions;
    FrameEventQueue m_eventQueue;

    std::mutex m_earlyErrorsMutex; // Guards m_earlyErrors.
    std::vector<Text> m_earlyErrors;
};
