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

// Throws if a DTM's method has failed or has returned false. `isAccepted` must be a reference, because callers write
// the method call itself as the argument `result`, and the method then changes the variable that `isAccepted` refers
// to.
void RequireSuccess(const char* method, HRESULT result, const VARIANT_BOOL& isAccepted = VARIANT_TRUE)
{
    if (result == S_OK && isAccepted == VARIANT_TRUE) return;
    throw std::runtime_error(std::string(method) + " has failed: HRESULT " + std::to_string(result) + ", result " +
                             std::to_string(isAccepted));
}

Bstr DeviceTypeDocument(const FrameDtm& entry)
{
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

void Frame::Add(FrameDtm dtm)
{
    const Text systemTag = dtm.systemTag;
    m_dtms.insert_or_assign(systemTag, std::move(dtm));
}

FrameDtm& Frame::Dtm(std::u16string_view systemTag)
{
    const auto found = m_dtms.find(systemTag);
    if (found == m_dtms.end()) throw std::invalid_argument("The frame has no DTM " + ToUtf8(systemTag));
    return found->second;
}

int Frame::CountLentDtms() const
{
    int lentCount = 0;
    for (const auto& [systemTag, entry] : m_dtms)
        lentCount += entry.lentCount;
    return lentCount;
}

void Frame::AdvanceDtm(std::u16string_view systemTag, DtmStage stage)
{
    FrameDtm& entry = Dtm(systemTag);
    while (entry.stage < stage)
        entry.stage = Advance(entry);
}

DtmStage Frame::Advance(const FrameDtm& entry)
{
    const ComPtr<IDtm> dtm = entry.dtm.As<IDtm>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    switch (entry.stage) {
    case DtmStage::New:
        Create(entry);
        return DtmStage::Created;
    case DtmStage::Created:
        Enable(entry);
        return entry.dataSet.empty() ? DtmStage::Enabled : DtmStage::Running;
    case DtmStage::Enabled:
        RequireSuccess("IDtm::InitNew", dtm->InitNew(DeviceTypeDocument(entry).Get(), &isAccepted), isAccepted);
        return DtmStage::Running;
    case DtmStage::Running:
        RequireSuccess("IDtm::Config", dtm->Config(UserDocument(entry.userLevel).Get(), &isAccepted), isAccepted);
        return DtmStage::Configured;
    default:
        RequireSuccess("IDtm::SetCommunication", dtm->SetCommunication(entry.communication.Get(), &isAccepted),
                       isAccepted);
        return DtmStage::CommunicationSet;
    }
}

void Frame::Create(const FrameDtm& entry)
{
    const ComPtr<IPersistStreamInit> dtm = entry.dtm.As<IPersistStreamInit>();
    if (entry.dataSet.empty())
        RequireSuccess("IPersistStreamInit::InitNew", dtm->InitNew());
    else
        RequireSuccess("IPersistStreamInit::Load", dtm->Load(MakeMemoryStream(entry.dataSet).Get()));
}

void Frame::Enable(const FrameDtm& entry)
{
    const Bstr systemTag(entry.systemTag);
    // Null if the test has removed the interface.
    const ComPtr<IFdtContainer> container = ComPtr<Frame>(this).As<IFdtContainer>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    if (const auto dtm = m_version == FrameVersion::Fdt121 ? entry.dtm.As<IDtm2>() : nullptr)
        RequireSuccess("IDtm2::Environment2", dtm->Environment2(systemTag.Get(), container.Get(), nullptr, &isAccepted),
                       isAccepted);
    else
        RequireSuccess("IDtm::Environment",
                       entry.dtm.As<IDtm>()->Environment(systemTag.Get(), container.Get(), &isAccepted), isAccepted);
}

void Frame::ShutDownDtm(std::u16string_view systemTag)
{
    FrameDtm& entry = Dtm(systemTag);
    if (entry.stage == DtmStage::CommunicationSet) ReleaseCommunication(systemTag);
    if (entry.stage == DtmStage::Enabled || entry.stage == DtmStage::Configured) PrepareToRelease(entry);
    DiscardDtm(systemTag);
}

void Frame::ReleaseCommunication(std::u16string_view systemTag)
{
    FrameDtm& entry = Dtm(systemTag);
    const ComPtr<IDtm> dtm = entry.dtm.As<IDtm>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    ExpectedCall prepared(*Log(), u"OnPreparedToReleaseCommunication(" + entry.systemTag + u")");
    RequireSuccess("IDtm::PrepareToReleaseCommunication", dtm->PrepareToReleaseCommunication(&isAccepted), isAccepted);
    prepared.Wait();
    RequireSuccess("IDtm::ReleaseCommunication", dtm->ReleaseCommunication(&isAccepted), isAccepted);
    entry.stage = DtmStage::Configured;
}

void Frame::PrepareToRelease(const FrameDtm& entry)
{
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    ExpectedCall prepared(*Log(), u"OnPreparedToRelease(" + entry.systemTag + u")");
    RequireSuccess("IDtm::PrepareToRelease", entry.dtm.As<IDtm>()->PrepareToRelease(&isAccepted), isAccepted);
    prepared.Wait();
}

void Frame::DiscardDtm(std::u16string_view systemTag)
{
    std::vector<Text> invokeIds;
    for (const auto& [invokeId, opened] : m_controls) {
        if (opened.systemTag == systemTag) invokeIds.push_back(invokeId);
    }
    for (const Text& invokeId : invokeIds) {
        if (CloseControl(invokeId)) continue;
        m_controls.erase(invokeId); // The control refuses to close, but its DTM is released anyway.
        if (m_screen) m_screen->RemoveControl(invokeId);
    }

    FrameDtm& entry = Dtm(systemTag);
    entry.stage = DtmStage::New;
    entry.isLocked = false;
    entry.dtm = nullptr;
}

void Frame::DiscardAllDtms()
{
    for (const auto& [systemTag, entry] : m_dtms)
        DiscardDtm(systemTag);
}

ComPtr<FrameControl> Frame::OpenControl(std::u16string_view systemTag, std::u16string_view progId,
                                        std::u16string_view invokeId)
{
    const ComPtr<FrameControl> control = MakeObject<FrameControl>(Log(), progId, invokeId);
    OpenControl(systemTag, control, invokeId, {});
    return control;
}

void Frame::OpenControl(std::u16string_view systemTag, const ComPtr<IDtmActiveXControl>& control,
                        std::u16string_view invokeId, std::u16string_view functionCall)
{
    const ComPtr<IDtm> dtm = Dtm(systemTag).dtm.As<IDtm>();
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    RequireSuccess("IDtmActiveXControl::Init",
                   control->Init(Bstr(invokeId).Get(), Bstr(functionCall).Get(), dtm.Get(), &isAccepted), isAccepted);
    m_controls.insert_or_assign(Text(invokeId), OpenedControl{Text(systemTag), control});
}

bool Frame::CloseControl(std::u16string_view invokeId)
{
    const auto found = m_controls.find(invokeId);
    if (found == m_controls.end()) return false;
    // Remove the control first. While it unregisters, the DTM may request again to close it.
    auto opened = m_controls.extract(found);
    VARIANT_BOOL isReady = VARIANT_FALSE;
    opened.mapped().control->PrepareToRelease(&isReady);
    if (m_screen && isReady != VARIANT_TRUE) { // The control is still in use, so keep it.
        m_controls.insert(std::move(opened));
        return false;
    }
    if (m_screen) m_screen->RemoveControl(Text(opened.key()));
    return true;
}

bool Frame::OpenFunction(std::u16string_view systemTag, std::u16string_view functionCall)
{
    Bstr progId;
    Check(Dtm(systemTag).dtm.As<IDtmActiveXInformation>()->GetActiveXProgId(Bstr(functionCall).Get(), progId.Out()));
    if (progId.View().empty()) return false;

    const Text invokeId = u"opened " + NumberToText(++m_openedOnRequest);
    if (!m_screen) {
        OpenControl(systemTag, progId, invokeId);
        return true;
    }
    try {
        OpenControl(systemTag, m_screen->CreateControl(Text(systemTag), Text(progId), invokeId), invokeId,
                    functionCall);
    } catch (...) {
        m_screen->RemoveControl(invokeId);
        throw;
    }
    return true;
}

HRESULT Frame::GetXMLSchemaPath(BSTR* path)
{
    return Serve(u"GetXMLSchemaPath", {}, path, [this] {
        return Variant(Files::ToText(m_version == FrameVersion::Fdt12 ? FDT_1_2_SCHEMAS : FDT_1_2_1_SCHEMAS));
    });
}

HRESULT Frame::LockDataSet(BSTR systemTag, VARIANT_BOOL* result)
{
    return Serve(u"LockDataSet", {systemTag}, result,
                 [&] { return !std::exchange(Dtm(View(systemTag)).isLocked, true); });
}

HRESULT Frame::UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result)
{
    return Serve(u"UnlockDataSet", {systemTag}, result,
                 [&] { return std::exchange(Dtm(View(systemTag)).isLocked, false); });
}

HRESULT Frame::SaveRequest(BSTR systemTag, VARIANT_BOOL* result)
{
    return Serve(u"SaveRequest", {systemTag}, result, [&] {
        FrameDtm& entry = Dtm(View(systemTag));
        const ComPtr<IStream> stream = MakeMemoryStream();
        constexpr std::int32_t c_clearDirty = 1;
        if (Failed(entry.dtm.As<IPersistStreamInit>()->Save(stream.Get(), c_clearDirty))) return false;
        entry.dataSet = ReadWhole(*stream);
        return true;
    });
}

HRESULT Frame::OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result)
{
    return Serve(u"OpenActiveXControlRequest", {systemTag, functionCall}, result,
                 [&] { return OpenFunction(View(systemTag), View(functionCall)); });
}

HRESULT Frame::CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result)
{
    return Serve(u"CloseActiveXControlRequest", {invokeId}, result, [&] { return CloseControl(View(invokeId)); });
}

// Without a screen, the frame answers with the default button of the question.
HRESULT Frame::UserDialog(BSTR systemTag, BSTR message, BSTR* answer)
{
    return Serve(u"UserDialog", {systemTag, message}, answer, [&] {
        const XmlDocument document = LoadXml(View(message)).document;
        XmlNode question = document.SelectOne(u"//FDTUserMessage");
        question.SetAttribute(u"resultMessage", m_screen ? m_screen->Ask(ToText(systemTag), question)
                                                         : question.AttributeValue(u"messageDefault").value_or(u""));
        return Variant(document.Xml());
    });
}

HRESULT Frame::GetChildren(BSTR systemTag, BSTR channelPath, BSTR* children)
{
    return Serve(u"GetChildren", {systemTag, channelPath}, children, [&] {
        Dtm(View(systemTag)); // Throws if the DTM is unknown.
        Text list = u"<FDT>";
        for (const auto& [child, entry] : m_dtms) {
            if (entry.channelPath == View(channelPath))
                list += u"<DtmSystemTag systemTag='" + EscapeXml(child) + u"'/>";
        }
        return Variant(list + u"</FDT>");
    });
}

// `child` is the system tag for the new child.
HRESULT Frame::CreateChild(BSTR child, BSTR channelPath, BSTR* result)
{
    return Serve(u"CreateChild", {child, channelPath}, result, [&] {
        if (m_dtms.contains(View(child))) throw ComError(E_INVALIDARG);
        Add({.systemTag = ToText(child), .channelPath = ToText(channelPath)});
        return Variant(View(child));
    });
}

HRESULT Frame::DeleteChild(BSTR child, BSTR channelPath, VARIANT_BOOL* result)
{
    return Serve(u"DeleteChild", {child, channelPath}, result, [&] {
        const FrameDtm& entry = Dtm(View(child));
        if (entry.channelPath != View(channelPath) || entry.lentCount > 0) return false;
        DiscardDtm(View(child));
        m_dtms.erase(ToText(child));
        return true;
    });
}

HRESULT Frame::GetDtm(BSTR systemTag, IUnknown** dtm)
{
    return Serve(u"GetDtm", {systemTag}, dtm, [&] {
        FrameDtm& entry = Dtm(View(systemTag));
        if (!entry.dtm) throw ComError(E_FAIL);
        ++entry.lentCount;
        return Variant(entry.dtm.Get());
    });
}

HRESULT Frame::ReleaseDtm(BSTR systemTag, VARIANT_BOOL* result)
{
    return Serve(u"ReleaseDtm", {systemTag}, result, [&] {
        FrameDtm& entry = Dtm(View(systemTag));
        if (entry.lentCount == 0) return false;
        --entry.lentCount;
        return true;
    });
}
