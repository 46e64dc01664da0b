// A small frame application: a project of DTMs, their data sets and their open windows. It lives on the thread that
// makes it, and serves the DTMs whenever that thread waits.
//
//     const FrameScope frame(FrameVersion::Fdt121);
//     frame->Add({.systemTag = u"T1", .dtm = dtm});
//     frame->TakeUp(u"T1", DtmStage::Configured);
//     frame->TakeCalls();
//
//     frame->SetAnswer(u"LockDataSet", false);
//     frame->TakeDown(u"T1");
//     EXPECT_EQ(frame->TakeCalls(), u"LockDataSet(T1)\nOnPreparedToRelease(T1)\n");
#pragma once

#include "peers/frame/FrameControl.h"
#include "peers/frame/FrameDtm.h"
#include "peers/frame/FrameEvents.h"
#include "peers/frame/FrameScreen.h"

#include "fdt/IDtm.h"

#include "platform/Apartment.h"

#include <map>

enum class FrameVersion
{
    Fdt12, // Has neither IDtmEvents2 nor IScanIdentificationEvents.
    Fdt121
};

class Frame final : public FrameEvents
{
public:
    explicit Frame(FrameVersion version);

    Text TakeCalls() { return Log()->Take(); }
    PeerCall WaitFor(std::u16string_view beginning) { return Log()->WaitFor(beginning); }

    // An unknown system tag throws std::invalid_argument, here and below.
    void Add(FrameDtm dtm); // Replaces an entry of the same system tag.
    FrameDtm& Dtm(std::u16string_view systemTag);
    int LentDtms() const; // To other DTMs, and not given back yet.

    // Leads a DTM from its stage up to a later one, or down to its end. Throws std::runtime_error if it refuses a step;
    // why it did stands in TakeCalls, as its OnErrorMessage.
    void TakeUp(std::u16string_view systemTag, DtmStage stage);
    void TakeDown(std::u16string_view systemTag);
    void ReleaseCommunication(std::u16string_view systemTag); // Back to Configured.

    // Closes the windows of a DTM and lets go of it, whatever its stage. Its data set stays.
    void LetGo(std::u16string_view systemTag);
    void LetGoOfAll();

    // The window registers with its DTM. Throws std::runtime_error if the DTM refuses it.
    ComPtr<FrameControl> OpenControl(std::u16string_view systemTag, std::u16string_view progId,
                                     std::u16string_view invokeId);
    // A control that somebody else has made, such as one with a window, for a function of the DTM.
    void OpenControl(std::u16string_view systemTag, const ComPtr<IDtmActiveXControl>& control,
                     std::u16string_view invokeId, std::u16string_view functionCall);
    bool CloseControl(std::u16string_view invokeId); // False if there is none, and if it does not let itself be closed.

    void SetScreen(FrameScreen* screen) { m_screen = screen; } // From now on. Null: none.

    // Opens the user interface of a function, as its DTM names it. False if the DTM has none for it.
    bool OpenFunction(std::u16string_view systemTag, std::u16string_view functionCall);

private:
    DtmStage Advance(const FrameDtm& place); // The next step, and the stage that it leads to.
    void Create(const FrameDtm& place);
    void Enable(const FrameDtm& place);
    void PrepareToRelease(const FrameDtm& place);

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
        Text systemTag; // Of its DTM.
        ComPtr<IDtmActiveXControl> control;
    };

    const FrameVersion m_version;
    std::map<Text, FrameDtm, std::less<>> m_dtms;
    std::map<Text, OpenedControl, std::less<>> m_controls; // By invoke id.
    int m_openedOnRequest = 0;
    FrameScreen* m_screen = nullptr;
};

// A frame, and the apartment that it needs, for as long as this lives.
class FrameScope
{
public:
    explicit FrameScope(FrameVersion version) : m_frame(MakeObject<Frame>(version)) {}
    FrameScope(const FrameScope&) = delete;
    FrameScope& operator=(const FrameScope&) = delete;
    ~FrameScope() { m_frame->LetGoOfAll(); }

    Frame* operator->() const { return m_frame.Get(); }
    Frame* Get() const { return m_frame.Get(); }

private:
    const ApartmentScope m_apartment;
    const ComPtr<Frame> m_frame;
};
