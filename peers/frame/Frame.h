// A small frame application. It contains a project with DTMs, their data sets and their open user interfaces. It
// belongs to the thread that creates it. While this thread waits, it serves the calls of the DTMs.
//
//     const FrameScope frame(FrameVersion::Fdt121);
//     frame->AddDtm({.systemTag = u"T1", .dtm = dtm});
//     frame->AdvanceDtm(u"T1", DtmStage::Configured);
//     frame->TakeCalls();
//
//     frame->SetResult(u"LockDataSet", false);
//     frame->ShutDownDtm(u"T1");
//     EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nOnPreparedToRelease(T1)\n");
#pragma once

#include "peers/frame/DtmEntry.h"
#include "peers/frame/FrameEvents.h"
#include "peers/frame/FrameScreen.h"
#include "peers/frame/WindowlessControl.h"

#include "fdt/IDtm.h"

#include "platform/Apartment.h"

#include <map>

enum class FrameVersion
{
    Fdt12, // Without IDtmEvents2 and IScanIdentificationEvents.
    Fdt121
};

class Frame final : public FrameEvents
{
public:
    explicit Frame(FrameVersion version);

    Text TakeCalls() { return Log()->TakeLines(); }
    PeerCall WaitForCall(std::u16string_view beginning) { return Log()->WaitForCall(beginning); }

    // The functions below throw std::invalid_argument if the system tag is unknown.
    void AddDtm(DtmEntry dtm); // Replaces an entry with the same system tag.
    DtmEntry& GetEntry(std::u16string_view systemTag);

    // Returns the number of GetDtm() calls for all DTMs without a matching ReleaseDtm() call.
    int CountUnreleasedReferences() const;

    // AdvanceDtm takes a DTM through its startup until it reaches `stage`. ShutDownDtm shuts the DTM down and releases
    // it. Both throw std::runtime_error if the DTM rejects a step. If the DTM has reported a reason, the log contains
    // the reason as a call to OnErrorMessage.
    void AdvanceDtm(std::u16string_view systemTag, DtmStage stage);
    void ShutDownDtm(std::u16string_view systemTag);
    void ReleaseCommunication(std::u16string_view systemTag); // Takes the DTM back to the Configured stage.

    // Closes the user interfaces of a DTM and releases the DTM without a shutdown. Keeps its saved data set.
    void DiscardDtm(std::u16string_view systemTag);
    void DiscardAllDtms();

    // Opens a simulated user interface without a window. Throws std::runtime_error if the DTM rejects it.
    ComPtr<WindowlessControl> OpenControl(std::u16string_view systemTag, std::u16string_view progId,
                                          std::u16string_view invokeId);

    // Opens a control that the caller has created, such as a real one with a window. `functionCall` is the document
    // that identifies the DTM's function.
    void OpenControl(std::u16string_view systemTag, const ComPtr<IDtmActiveXControl>& control,
                     std::u16string_view invokeId, std::u16string_view functionCall);

    // Returns false if the control does not exist or stays open because it is still in use.
    bool CloseControl(std::u16string_view invokeId);

    void SetScreen(FrameScreen* screen) { m_screen = screen; } // May be null.

    // Opens the user interface of a function. Returns false if the DTM has no user interface for this function.
    bool OpenFunction(std::u16string_view systemTag, std::u16string_view functionCall);

private:
    DtmStage EnterNextStage(const DtmEntry& entry); // Takes the DTM to its next stage and returns it.
    void LoadOrInitializeDataSet(const DtmEntry& entry);
    void SetEnvironment(const DtmEntry& entry);
    void PrepareToRelease(const DtmEntry& entry);

    HRESULT GetXMLSchemaPath(BSTR* path) override;
    HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT SaveRequest(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result) override;

    HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result) override;
    HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result) override;

    HRESULT UserDialog(BSTR systemTag, BSTR message, BSTR* answer) override;

    HRESULT GetChildren(BSTR systemTag, BSTR channelPath, BSTR* children) override;
    HRESULT CreateChild(BSTR child, BSTR channelPath, BSTR* result) override;
    HRESULT DeleteChild(BSTR child, BSTR channelPath, VARIANT_BOOL* result) override;
    HRESULT GetDtm(BSTR systemTag, IUnknown** dtm) override;
    HRESULT ReleaseDtm(BSTR systemTag, VARIANT_BOOL* result) override;

    struct OpenedControl
    {
        Text systemTag; // Identifies the DTM that the control belongs to.
        ComPtr<IDtmActiveXControl> control;
    };

    const FrameVersion m_version;
    std::map<Text, DtmEntry, std::less<>> m_dtms;
    std::map<Text, OpenedControl, std::less<>> m_controls; // The keys are invoke ids.
    int m_openedFunctionCount = 0;
    FrameScreen* m_screen = nullptr;
};

// Creates a frame and the apartment that it needs. The destructor releases all DTMs.
class FrameScope
{
public:
    explicit FrameScope(FrameVersion version) : m_frame(MakeObject<Frame>(version)) {}
    FrameScope(const FrameScope&) = delete;
    FrameScope& operator=(const FrameScope&) = delete;
    ~FrameScope() { m_frame->DiscardAllDtms(); }

    Frame* operator->() const { return m_frame.Get(); }
    Frame* Get() const { return m_frame.Get(); }

private:
    const ApartmentScope m_apartment;
    const ComPtr<Frame> m_frame;
};
