// Carries the events of a DTM to its frame.
#pragma once

#include "framework/base/SourceLocation.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/PostedEvents.h"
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

class FrameNotification final : public IDTMNotification
{
public:
    FrameNotification(const FrameInterfaces& frame, IDTMStatus& status, IUIManager& userInterfaces,
                      CFunctionManager& functions)
        : m_frame(frame),
          m_status(status),
          m_userInterfaces(userInterfaces),
          m_functions(functions)
    {
    }

    // A data set may be loaded before the frame is known. What went wrong then waits for this call.
    void SignalEarlyErrors();

    // On the DTM's thread. Between them it gets what other threads tell of messages, progress, results and requests to
    // print: a message box of the frame holds up nobody else.
    void Open(IUnknown& dtm) { m_posted.Open(dtm); }
    void Close() { m_posted.Close(); }
    void WaitUntilTold(std::chrono::milliseconds longest) { m_posted.WaitUntilTold(longest); }

    void SignalParameterChanged() override;
    bool SignalSaveRequest() override;
    void SignalFunctionChanged() override;
    void SignalFunctionFinished(std::u16string_view invokeId, bool success) override;
    void SingalApplicationClosed(std::u16string_view invokeId) override;
    void SignalPreparedToRelease() override;
    void SignalScanResponse(std::u16string_view reference, std::u16string_view response) override;
    void SignalError(std::u16string_view message) override;
    void SignalOnlineStateChanged(bool isOnline) override;
    void SignalPreparedToReleaseCommunication() override;
    void SignalProgress(std::u16string_view title, std::int16_t percent, bool show) override;
    void SignalUploadFinished(std::u16string_view invokeId, bool success) override;
    void SignalDownloadFinished(std::u16string_view invokeId, bool success) override;
    void SignalPrint(std::int32_t functionId, bool check) override;
    bool SignalAuditTrailTransaction(bool start) override;
    void SignalAuditTrailEvent(std::u16string_view event) override;
    void SignalExplorerEvent1(std::u16string_view first, std::u16string_view second) override;
    void SignalExplorerEvent4(std::u16string_view first, std::u16string_view second) override;
    void SignalExplorerEvent3(std::u16string_view first, std::u16string_view second) override;

private:
    void TellScanResponse(std::u16string_view reference, std::u16string_view response) const;
    template <typename... Parameters>
    void Tell(const SourceLocation& here, std::u16string_view failure, HRESULT (IDtmEvents::*event)(Parameters...),
              std::type_identity_t<Parameters>... arguments) const;
    void TellExplorer(HRESULT (IExplorerEvents::*event)(BSTR, BSTR), std::u16string_view first,
                      std::u16string_view second) const;
    void NoteDataSetEqualsDevice() const;
    Bstr SystemTag() const;
    void Log(const SourceLocation& here, std::u16string_view failure, HRESULT result) const;

    const FrameInterfaces& m_frame;
    IDTMStatus& m_status;
    IUIManager& m_userInterfaces;
    CFunctionManager& m_functions;
    PostedEvents m_posted;

    std::mutex m_mutex; // Guards the errors.
    std::vector<Text> m_earlyErrors;
};
