/*
 * Simulates an FDT frame application that hosts DTMs. AdvanceDtm() takes a DTM through its startup
 * stages one by one, and ShutDownDtm() ends its communication where needed and releases it. The
 * rest answers calls from DTMs, such as saving data sets, opening controls and managing child
 * devices; HandleCall() wraps these answers. Both sides share m_dtms, which holds the project's
 * devices by system tag, and m_controls, which holds open controls by invoke id. A DTM can call
 * back into the frame while the frame is calling it, so several methods update this state in a
 * deliberate order.
 */
#include "peers/frame/Frame.h"

#include "fdt/IDtm.h"
#include "fdt/IDtm2.h"
#include "fdt/IDtmActiveXInformation.h"

#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Stream.h"
#include "platform/Xml.h"

#include <stdexcept>
#include <utility>

namespace {

// Throws if the call to `method` failed or was rejected. Callers write this call as the argument `result`, and the call
// also sets `isAccepted`. Keep `isAccepted` a reference, because a copy could be made before the call and hold the old
// value.
void RequireSuccess(const char* method, HRESULT result, const VARIANT_BOOL& isAccepted = VARIANT_TRUE)
{
    // Only S_OK counts as success, so S_FALSE also throws. Calls without an accepted flag use the
    // default and are judged by their HRESULT alone.
    if (result == S_OK && isAccepted == VARIANT_TRUE) return;
    throw std::runtime_error(std::string(method) + " has failed: HRESULT " + std::to_string(result) + ", result " +
                             std::to_string(isAccepted));
}

Bstr DeviceTypeDocument(const DtmEntry& entry)
{
    // This text starts with the quote that ends the name attribute and leaves its own value open.
    // The quote in the closing text then ends whichever attribute comes last, with or without a
    // vendor.
    const Text vendor = entry.vendor.empty() ? Text() : uR"(" vendor=")" + EscapeXml(entry.vendor);
    return Bstr(uR"(<fdt:DtmDeviceType xmlns:fdt="x-schema:FDTDataTypesSchema.xml"><fdt:VersionInformation name=")" +
                EscapeXml(entry.deviceType) + vendor + uR"("/></fdt:DtmDeviceType>)");
}

Bstr UserDocument(const Text& level)
{
    return Bstr(uR"(<FDT xmlns="x-schema:FDTUserInformationSchema.xml" userLevel=")" + EscapeXml(level) + uR"("/>)");
}

} // namespace

Frame::Frame(FrameVersion version) : FrameEvents(std::make_shared<CallLog>()), m_version(version)
{
    if (version == FrameVersion::Fdt121) return;
    RemoveInterface<IDtmEvents2>();
    RemoveInterface<IScanIdentificationEvents>();
}

void Frame::AddDtm(DtmEntry dtm)
{
    // Copied first, because the entry that holds the tag is moved in the next call. An existing
    // entry with the same tag is replaced as a whole, including its stage and data set.
    const Text systemTag = dtm.systemTag;
    m_dtms.insert_or_assign(systemTag, std::move(dtm));
}

DtmEntry& Frame::GetEntry(std::u16string_view systemTag)
{
    const auto found = m_dtms.find(systemTag);
    if (found == m_dtms.end()) throw std::invalid_argument("The frame has no DTM " + ToUtf8(systemTag));
    return found->second;
}

int Frame::CountUnreleasedReferences() const
{
    int count = 0;
    for (const auto& [systemTag, entry] : m_dtms)
        count += entry.unreleasedReferences;
    return count;
}

// Does nothing if the DTM has already reached `stage`. The new stage is stored only after its step
// succeeds, so if a step throws, the entry keeps the last stage it reached and a later call
// resumes there. With a saved data set, a request for ConnectedToFrame ends at Running, because
// Created leads directly to Running.
void Frame::AdvanceDtm(std::u16string_view systemTag, DtmStage stage)
{
    DtmEntry& entry = GetEntry(systemTag);
    while (entry.stage < stage)
        entry.stage = EnterNextStage(entry);
}

DtmStage Frame::EnterNextStage(const DtmEntry& entry)
{
    const ComPtr<IDtm> dtm = entry.dtm.As<IDtm>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    switch (entry.stage) {
    case DtmStage::New:
        LoadOrInitializeDataSet(entry);
        return DtmStage::Created;
    case DtmStage::Created:
        SetEnvironment(entry);
        // A loaded data set already describes the device, so IDtm::InitNew() is called only for a
        // DTM that started with a new one.
        return entry.dataSet.empty() ? DtmStage::ConnectedToFrame : DtmStage::Running;
    case DtmStage::ConnectedToFrame:
        RequireSuccess("IDtm::InitNew", dtm->InitNew(DeviceTypeDocument(entry).Get(), &isAccepted), isAccepted);
        return DtmStage::Running;
    case DtmStage::Running:
        RequireSuccess("IDtm::Config", dtm->Config(UserDocument(entry.userLevel).Get(), &isAccepted), isAccepted);
        return DtmStage::Configured;
    // Handles Configured. CommunicationSet does not get here, because it is the last stage and the
    // loop in AdvanceDtm() stops there.
    default:
        RequireSuccess("IDtm::SetCommunication", dtm->SetCommunication(entry.communication.Get(), &isAccepted),
                       isAccepted);
        return DtmStage::CommunicationSet;
    }
}

void Frame::LoadOrInitializeDataSet(const DtmEntry& entry)
{
    const ComPtr<IPersistStreamInit> dtm = entry.dtm.As<IPersistStreamInit>();
    // Tests the same condition as the Created stage in EnterNextStage(). The two must agree, or a
    // DTM with a new data set would miss IDtm::InitNew().
    if (entry.dataSet.empty())
        RequireSuccess("IPersistStreamInit::InitNew", dtm->InitNew());
    else
        RequireSuccess("IPersistStreamInit::Load", dtm->Load(MakeMemoryStream(entry.dataSet).Get()));
}

void Frame::SetEnvironment(const DtmEntry& entry)
{
    const Bstr systemTag(entry.systemTag);
    // Null if a test has called RemoveInterface<IFdtContainer>().
    const ComPtr<IFdtContainer> container = ComPtr<Frame>(this).As<IFdtContainer>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    // A DTM without IDtm2 gets the older Environment() call even from an FDT 1.2.1 frame. An FDT
    // 1.2 frame does not ask for IDtm2 at all.
    if (const auto dtm = m_version == FrameVersion::Fdt121 ? entry.dtm.As<IDtm2>() : nullptr)
        RequireSuccess("IDtm2::Environment2", dtm->Environment2(systemTag.Get(), container.Get(), nullptr, &isAccepted),
                       isAccepted);
    else
        RequireSuccess("IDtm::Environment",
                       entry.dtm.As<IDtm>()->Environment(systemTag.Get(), container.Get(), &isAccepted), isAccepted);
}

void Frame::ShutDownDtm(std::u16string_view systemTag)
{
    DtmEntry& entry = GetEntry(systemTag);
    // Sets the stage back to Configured, so the next condition also holds and the DTM is prepared
    // for release too. `entry` must therefore be a reference.
    if (entry.stage == DtmStage::CommunicationSet) ReleaseCommunication(systemTag);
    if (entry.stage == DtmStage::ConnectedToFrame || entry.stage == DtmStage::Configured) PrepareToRelease(entry);
    DiscardDtm(systemTag);
}

void Frame::ReleaseCommunication(std::u16string_view systemTag)
{
    DtmEntry& entry = GetEntry(systemTag);
    const ComPtr<IDtm> dtm = entry.dtm.As<IDtm>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    // Created before the request, because the DTM may report back before
    // PrepareToReleaseCommunication() returns. The closing parenthesis in the prefix keeps a wait
    // for T1 from accepting a call for T10.
    ExpectedCall prepared(*Log(), u"OnPreparedToReleaseCommunication(" + entry.systemTag + u")");
    RequireSuccess("IDtm::PrepareToReleaseCommunication", dtm->PrepareToReleaseCommunication(&isAccepted), isAccepted);
    prepared.Wait();
    RequireSuccess("IDtm::ReleaseCommunication", dtm->ReleaseCommunication(&isAccepted), isAccepted);
    entry.stage = DtmStage::Configured;
}

void Frame::PrepareToRelease(const DtmEntry& entry)
{
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    // Must also exist before the request, for the same reason as in ReleaseCommunication(). The
    // stage stays unchanged here; DiscardDtm() resets it.
    ExpectedCall prepared(*Log(), u"OnPreparedToRelease(" + entry.systemTag + u")");
    RequireSuccess("IDtm::PrepareToRelease", entry.dtm.As<IDtm>()->PrepareToRelease(&isAccepted), isAccepted);
    prepared.Wait();
}

void Frame::DiscardDtm(std::u16string_view systemTag)
{
    // The ids are collected first, because CloseControl() removes elements from m_controls, which
    // would invalidate the iterator of a loop over the map.
    std::vector<Text> invokeIds;
    for (const auto& [invokeId, opened] : m_controls) {
        if (opened.systemTag == systemTag) invokeIds.push_back(invokeId);
    }
    for (const Text& invokeId : invokeIds) {
        if (CloseControl(invokeId)) continue;
        // Remove the control even though it is still in use, because the DTM is about to be released.
        m_controls.erase(invokeId);
        if (m_screen) m_screen->RemoveControl(invokeId);
    }

    DtmEntry& entry = GetEntry(systemTag);
    // The entry itself stays in the project with its saved data set and its count of unreleased
    // references. If the data set is not empty, the next startup loads it.
    entry.stage = DtmStage::New;
    entry.isDataSetLocked = false;
    entry.dtm = nullptr;
}

void Frame::DiscardAllDtms()
{
    // Iterating here works because DiscardDtm() resets entries but does not erase them from
    // m_dtms.
    for (const auto& [systemTag, entry] : m_dtms)
        DiscardDtm(systemTag);
}

ComPtr<WindowlessControl> Frame::OpenControl(std::u16string_view systemTag, std::u16string_view progId,
                                             std::u16string_view invokeId)
{
    const ComPtr<WindowlessControl> control = MakeObject<WindowlessControl>(Log(), progId, invokeId);
    OpenControl(systemTag, control, invokeId, {});
    return control;
}

void Frame::OpenControl(std::u16string_view systemTag, const ComPtr<IDtmActiveXControl>& control,
                        std::u16string_view invokeId, std::u16string_view functionCall)
{
    const ComPtr<IDtm> dtm = GetEntry(systemTag).dtm.As<IDtm>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    RequireSuccess("IDtmActiveXControl::Init",
                   control->Init(Bstr(invokeId).Get(), Bstr(functionCall).Get(), dtm.Get(), &isAccepted), isAccepted);
    // Stored only after Init() has succeeded, so a control that rejects the call is not tracked.
    m_controls.insert_or_assign(Text(invokeId), OpenedControl{Text(systemTag), control});
}

bool Frame::CloseControl(std::u16string_view invokeId)
{
    const auto found = m_controls.find(invokeId);
    if (found == m_controls.end()) return false;
    // Remove the control first: during PrepareToRelease(), the DTM may ask the frame to close the control again.
    auto opened = m_controls.extract(found);
    VARIANT_BOOL isReady = VARIANT_FALSE;
    // The HRESULT is not checked: a call that fails without setting `isReady` counts as not ready.
    // Without a screen, the answer does not matter and the control is closed anyway.
    opened.mapped().control->PrepareToRelease(&isReady);
    if (m_screen && isReady != VARIANT_TRUE) { // Still in use, so keep it open.
        m_controls.insert(std::move(opened));
        return false;
    }
    if (m_screen) m_screen->RemoveControl(Text(opened.key()));
    return true;
}

// Asks the DTM which control implements the function and opens it. Returns false if the DTM names
// no control. Without a screen, a WindowlessControl takes the place of the real one and gets an
// empty function call.
bool Frame::OpenFunction(std::u16string_view systemTag, std::u16string_view functionCall)
{
    Bstr progId;
    ThrowIfFailed(
        GetEntry(systemTag).dtm.As<IDtmActiveXInformation>()->GetActiveXProgId(Bstr(functionCall).Get(), progId.Out()));
    if (progId.View().empty()) return false;

    // The counter gives every opened function its own id, such as "opened 1" and then "opened 2",
    // so opening the same function twice does not replace the first entry in m_controls.
    const Text invokeId = u"opened " + NumberToText(++m_lastOpenedFunctionNumber);
    if (!m_screen) {
        OpenControl(systemTag, progId, invokeId);
        return true;
    }
    try {
        OpenControl(systemTag, m_screen->CreateControl(Text(systemTag), Text(progId), invokeId), invokeId,
                    functionCall);
    } catch (...) {
        // The screen may already show the control when Init() fails. It is not in m_controls then,
        // so CloseControl() could not remove it later.
        m_screen->RemoveControl(invokeId);
        throw;
    }
    return true;
}

HRESULT Frame::GetXMLSchemaPath(BSTR* path)
{
    return HandleCall(u"GetXMLSchemaPath", {}, path, [this] {
        return Variant(Files::ToText(m_version == FrameVersion::Fdt12 ? FDT_1_2_SCHEMAS : FDT_1_2_1_SCHEMAS));
    });
}

HRESULT Frame::LockDataSet(BSTR systemTag, VARIANT_BOOL* result)
{
    return HandleCall(u"LockDataSet", {systemTag}, result,
                      [&] { return !std::exchange(GetEntry(View(systemTag)).isDataSetLocked, true); });
}

HRESULT Frame::UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result)
{
    return HandleCall(u"UnlockDataSet", {systemTag}, result,
                      [&] { return std::exchange(GetEntry(View(systemTag)).isDataSetLocked, false); });
}

HRESULT Frame::SaveRequest(BSTR systemTag, VARIANT_BOOL* result)
{
    return HandleCall(u"SaveRequest", {systemTag}, result, [&] {
        DtmEntry& entry = GetEntry(View(systemTag));
        const ComPtr<IStream> stream = MakeMemoryStream();
        constexpr std::int32_t c_clearDirty = 1;
        // A failed save returns before the assignment, so the entry keeps its previous data set.
        if (Failed(entry.dtm.As<IPersistStreamInit>()->Save(stream.Get(), c_clearDirty))) return false;
        entry.dataSet = ReadAllBytes(*stream);
        return true;
    });
}

HRESULT Frame::OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result)
{
    return HandleCall(u"OpenActiveXControlRequest", {systemTag, functionCall}, result,
                      [&] { return OpenFunction(View(systemTag), View(functionCall)); });
}

HRESULT Frame::CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result)
{
    return HandleCall(u"CloseActiveXControlRequest", {invokeId}, result, [&] { return CloseControl(View(invokeId)); });
}

// Without a screen, responds with the default button of the message.
HRESULT Frame::UserDialog(BSTR systemTag, BSTR message, BSTR* answer)
{
    return HandleCall(u"UserDialog", {systemTag, message}, answer, [&] {
        const XmlDocument document = LoadXml(View(message)).document;
        XmlNode question = document.SelectOne(u"//FDTUserMessage");
        // Writes the answer into the DTM's own message, so the reply is the complete document plus
        // this attribute. If the message has no default button, the answer is empty.
        question.SetAttribute(u"resultMessage", m_screen ? m_screen->AskUser(ToText(systemTag), question)
                                                         : question.AttributeValue(u"messageDefault").value_or(u""));
        return Variant(document.ToXml());
    });
}

HRESULT Frame::GetChildren(BSTR systemTag, BSTR channelPath, BSTR* children)
{
    return HandleCall(u"GetChildren", {systemTag, channelPath}, children, [&] {
        GetEntry(View(systemTag)); // Throws if the DTM is unknown.
        Text list = u"<FDT>";
        // Lists direct children only, by comparing the complete channel path. A channel without
        // children yields an FDT element with nothing in it.
        for (const auto& [child, entry] : m_dtms) {
            if (entry.channelPath == View(channelPath))
                list += u"<DtmSystemTag systemTag='" + EscapeXml(child) + u"'/>";
        }
        return Variant(list + u"</FDT>");
    });
}

HRESULT Frame::CreateChild(BSTR childSystemTag, BSTR channelPath, BSTR* result)
{
    return HandleCall(u"CreateChild", {childSystemTag, channelPath}, result, [&] {
        // Without this check, AddDtm() would silently replace the existing device. The new entry
        // has no DTM object yet, so GetDtm() fails with E_FAIL until one is set.
        if (m_dtms.contains(View(childSystemTag))) throw ComError(E_INVALIDARG);
        AddDtm({.systemTag = ToText(childSystemTag), .channelPath = ToText(channelPath)});
        return Variant(View(childSystemTag));
    });
}

HRESULT Frame::DeleteChild(BSTR childSystemTag, BSTR channelPath, VARIANT_BOOL* result)
{
    return HandleCall(u"DeleteChild", {childSystemTag, channelPath}, result, [&] {
        const DtmEntry& entry = GetEntry(View(childSystemTag));
        // Refuses if the child belongs to another channel, or if a GetDtm() call has not been
        // matched by ReleaseDtm(). An unknown tag throws in GetEntry() instead.
        if (entry.channelPath != View(channelPath) || entry.unreleasedReferences > 0) return false;
        // Must come before the erase, because DiscardDtm() looks up the entry and closes the
        // controls that belong to it.
        DiscardDtm(View(childSystemTag));
        m_dtms.erase(ToText(childSystemTag));
        return true;
    });
}

HRESULT Frame::GetDtm(BSTR systemTag, IUnknown** dtm)
{
    return HandleCall(u"GetDtm", {systemTag}, dtm, [&] {
        DtmEntry& entry = GetEntry(View(systemTag));
        if (!entry.dtm) throw ComError(E_FAIL);
        // Counted only once the DTM is known to exist, so a failed call needs no ReleaseDtm().
        ++entry.unreleasedReferences;
        return Variant(entry.dtm.Get());
    });
}

HRESULT Frame::ReleaseDtm(BSTR systemTag, VARIANT_BOOL* result)
{
    return HandleCall(u"ReleaseDtm", {systemTag}, result, [&] {
        DtmEntry& entry = GetEntry(View(systemTag));
        // Keeps the count from going below zero: after two GetDtm() calls, three ReleaseDtm()
        // calls return true, true and false. Only the count changes here; the entry keeps its own
        // reference to the DTM.
        if (entry.unreleasedReferences == 0) return false;
        --entry.unreleasedReferences;
        return true;
    });
}
