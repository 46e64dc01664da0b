// A small frame application that starts DTMs and opens their user interfaces. Use it on the thread that created it.
//
//     const FrameScope frame(FrameVersion::Fdt121);
//     frame->AddDtm({.systemTag = u"T1", .dtm = dtm});
//     frame->AdvanceDtm(u"T1", DtmStage::Configured);
//     frame->ShutDownDtm(u"T1");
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

    // Returns the logged calls and clears the log. Example: "LockDataSet(T1)\nOnPreparedToRelease(T1)\n".
    Text TakeCalls() { return Log()->TakeLines(); }
    PeerCall WaitForCall(std::u16string_view linePrefix) { return Log()->WaitForCall(linePrefix); }

    void AddDtm(DtmEntry dtm); // Replaces any entry with the same system tag.

    // Like all functions with a `systemTag`, throws std::invalid_argument if the tag is unknown.
    DtmEntry& GetEntry(std::u16string_view systemTag);

    // Returns the number of DTM references that callers got from GetDtm() and have not yet released with ReleaseDtm().
    int CountUnreleasedReferences() const;

    // These functions throw std::runtime_error if the DTM rejects a step. If the DTM reported a reason, the log
    // contains it as a call to OnErrorMessage().
    void AdvanceDtm(std::u16string_view systemTag, DtmStage stage); // Continues the DTM's startup until `stage`.
    void ShutDownDtm(std::u16string_view systemTag);                // Shuts down and releases the DTM.
    void ReleaseCommunication(std::u16string_view systemTag);       // Returns the DTM to the Configured stage.

    // Closes a DTM's user interfaces and releases the DTM without shutting it down. Keeps the saved data set.
    void DiscardDtm(std::u16string_view systemTag);
    void DiscardAllDtms();

    // Opens a simulated user interface without a window. Throws std::runtime_error if the DTM rejects it.
    ComPtr<WindowlessControl> OpenControl(std::u16string_view systemTag, std::u16string_view progId,
                                          std::u16string_view invokeId);

    // Opens a control that the caller created. `functionCall` is the XML document that identifies the DTM function.
    void OpenControl(std::u16string_view systemTag, const ComPtr<IDtmActiveXControl>& control,
                     std::u16string_view invokeId, std::u16string_view functionCall);

    // Returns false if the control does not exist, or if it is still in use and stays open.
    bool CloseControl(std::u16string_view invokeId);

    // If `screen` is null, user interfaces have no window, and questions to the user get the default answer.
    void SetScreen(FrameScreen* screen) { m_screen = screen; }

    // Opens the user interface of a DTM function. Returns false if the function has no user interface.
    bool OpenFunction(std::u16string_view systemTag, std::u16string_view functionCall);

private:
    DtmStage EnterNextStage(const DtmEntry& entry); // Returns the new stage.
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
    HRESULT CreateChild(BSTR childSystemTag, BSTR channelPath, BSTR* result) override;
    HRESULT DeleteChild(BSTR childSystemTag, BSTR channelPath, VARIANT_BOOL* result) override;
    HRESULT GetDtm(BSTR systemTag, IUnknown** dtm) override;
    HRESULT ReleaseDtm(BSTR systemTag, VARIANT_BOOL* result) override;

    struct OpenedControl
    {
        Text systemTag; // The DTM that the control belongs to.
        ComPtr<IDtmActiveXControl> control;
    };

    const FrameVersion m_version;
    std::map<Text, DtmEntry, std::less<>> m_dtms;
    std::map<Text, OpenedControl, std::less<>> m_controls; // Keyed by invoke id.
    int m_lastOpenedFunctionNumber = 0;
    FrameScreen* m_screen = nullptr;
};

// Gives the thread an apartment and creates a frame in it. The destructor releases all DTMs.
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
