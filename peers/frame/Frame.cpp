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

// Throws if a call to a DTM has failed, or if its result is not true. `answer` must be a reference: the call itself is
// an argument, too, and stores its result there.
void RequireSuccess(const char* method, HRESULT result, const VARIANT_BOOL& answer = VARIANT_TRUE)
{
    if (result == S_OK && answer == VARIANT_TRUE) return;
    throw std::runtime_error(std::string(method) + " has failed: HRESULT " + std::to_string(result) + ", result " +
                             std::to_string(answer));
}

Bstr DeviceTypeDocument(const FrameDtm& place)
{
    const Text vendor = place.vendor.empty() ? Text() : uR"(" vendor=")" + EscapeXml(place.vendor);
    return Bstr(uR"(<fdt:DtmDeviceType xmlns:fdt="x-schema:FDTDataTypesSchema.xml"><fdt:VersionInformation name=")" +
                EscapeXml(place.deviceType) + vendor + uR"("/></fdt:DtmDeviceType>)");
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
    for (const auto& [systemTag, place] : m_dtms)
        lentCount += place.lentCount;
    return lentCount;
}

void Frame::AdvanceDtm(std::u16string_view systemTag, DtmStage stage)
{
    FrameDtm& place = Dtm(systemTag);
    while (place.stage < stage)
        place.stage = Advance(place);
}

DtmStage Frame::Advance(const FrameDtm& place)
{
    const ComPtr<IDtm> dtm = place.dtm.As<IDtm>();
    VARIANT_BOOL answer = VARIANT_FALSE;
    switch (place.stage) {
    case DtmStage::New:
        Create(place);
        return DtmStage::Created;
    case DtmStage::Created:
        Enable(place);
        return place.dataSet.empty() ? DtmStage::Enabled : DtmStage::Running;
    case DtmStage::Enabled:
        RequireSuccess("IDtm::InitNew", dtm->InitNew(DeviceTypeDocument(place).Get(), &answer), answer);
        return DtmStage::Running;
    case DtmStage::Running:
        RequireSuccess("IDtm::Config", dtm->Config(UserDocument(place.userLevel).Get(), &answer), answer);
        return DtmStage::Configured;
    default:
        RequireSuccess("IDtm::SetCommunication", dtm->SetCommunication(place.communication.Get(), &answer), answer);
        return DtmStage::CommunicationSet;
    }
}

void Frame::Create(const FrameDtm& place)
{
    const ComPtr<IPersistStreamInit> dtm = place.dtm.As<IPersistStreamInit>();
    if (place.dataSet.empty())
        RequireSuccess("IPersistStreamInit::InitNew", dtm->InitNew());
    else
        RequireSuccess("IPersistStreamInit::Load", dtm->Load(MakeMemoryStream(place.dataSet).Get()));
}

void Frame::Enable(const FrameDtm& place)
{
    const Bstr systemTag(place.systemTag);
    // Null if the interface has been removed.
    const ComPtr<IFdtContainer> container = ComPtr<Frame>(this).As<IFdtContainer>();
    VARIANT_BOOL answer = VARIANT_FALSE;
    if (const auto dtm = m_version == FrameVersion::Fdt121 ? place.dtm.As<IDtm2>() : nullptr)
        RequireSuccess("IDtm2::Environment2", dtm->Environment2(systemTag.Get(), container.Get(), nullptr, &answer),
                       answer);
    else
        RequireSuccess("IDtm::Environment",
                       place.dtm.As<IDtm>()->Environment(systemTag.Get(), container.Get(), &answer), answer);
}

void Frame::ShutDownDtm(std::u16string_view systemTag)
{
    FrameDtm& place = Dtm(systemTag);
    if (place.stage == DtmStage::CommunicationSet) ReleaseCommunication(systemTag);
    if (place.stage == DtmStage::Enabled || place.stage == DtmStage::Configured) PrepareToRelease(place);
    DiscardDtm(systemTag);
}

void Frame::ReleaseCommunication(std::u16string_view systemTag)
{
    FrameDtm& place = Dtm(systemTag);
    const ComPtr<IDtm> dtm = place.dtm.As<IDtm>();
    VARIANT_BOOL answer = VARIANT_FALSE;
    ExpectedCall prepared(*Log(), u"OnPreparedToReleaseCommunication(" + place.systemTag + u")");
    RequireSuccess("IDtm::PrepareToReleaseCommunication", dtm->PrepareToReleaseCommunication(&answer), answer);
    prepared.Wait();
    RequireSuccess("IDtm::ReleaseCommunication", dtm->ReleaseCommunication(&answer), answer);
    place.stage = DtmStage::Configured;
}

void Frame::PrepareToRelease(const FrameDtm& place)
{
    VARIANT_BOOL answer = VARIANT_FALSE;
    ExpectedCall prepared(*Log(), u"OnPreparedToRelease(" + place.systemTag + u")");
    RequireSuccess("IDtm::PrepareToRelease", place.dtm.As<IDtm>()->PrepareToRelease(&answer), answer);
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
        m_controls.erase(invokeId); // The DTM is released anyway.
        if (m_screen) m_screen->RemoveControl(invokeId);
    }

    FrameDtm& place = Dtm(systemTag);
    place.stage = DtmStage::New;
    place.isLocked = false;
    place.dtm = nullptr;
}

void Frame::DiscardAllDtms()
{
    for (const auto& [systemTag, place] : m_dtms)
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
    VARIANT_BOOL answer = VARIANT_FALSE;
    RequireSuccess("IDtmActiveXControl::Init",
                   control->Init(Bstr(invokeId).Get(), Bstr(functionCall).Get(), dtm.Get(), &answer), answer);
    m_controls.insert_or_assign(Text(invokeId), OpenedControl{Text(systemTag), control});
}

bool Frame::CloseControl(std::u16string_view invokeId)
{
    const auto found = m_controls.find(invokeId);
    if (found == m_controls.end()) return false;
    // Remove the control first: while it unregisters, the DTM may request once more to close it.
    auto opened = m_controls.extract(found);
    VARIANT_BOOL isReady = VARIANT_FALSE;
    opened.mapped().control->PrepareToRelease(&isReady);
    if (m_screen && isReady != VARIANT_TRUE) { // The user has not finished with it.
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
        FrameDtm& place = Dtm(View(systemTag));
        const ComPtr<IStream> stream = MakeMemoryStream();
        constexpr std::int32_t c_clearDirty = 1;
        if (Failed(place.dtm.As<IPersistStreamInit>()->Save(stream.Get(), c_clearDirty))) return false;
        place.dataSet = ReadWhole(*stream);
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

// Without a screen, the answer is the default button of the question.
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
        for (const auto& [child, place] : m_dtms) {
            if (place.channelPath == View(channelPath))
                list += u"<DtmSystemTag systemTag='" + EscapeXml(child) + u"'/>";
        }
        return Variant(list + u"</FDT>");
    });
}

// `child` is the system tag that the new child shall have.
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
        const FrameDtm& place = Dtm(View(child));
        if (place.channelPath != View(channelPath) || place.lentCount > 0) return false;
        DiscardDtm(View(child));
        m_dtms.erase(ToText(child));
        return true;
    });
}

HRESULT Frame::GetDtm(BSTR systemTag, IUnknown** dtm)
{
    return Serve(u"GetDtm", {systemTag}, dtm, [&] {
        FrameDtm& place = Dtm(View(systemTag));
        if (!place.dtm) throw ComError(E_FAIL);
        ++place.lentCount;
        return Variant(place.dtm.Get());
    });
}

HRESULT Frame::ReleaseDtm(BSTR systemTag, VARIANT_BOOL* result)
{
    return Serve(u"ReleaseDtm", {systemTag}, result, [&] {
        FrameDtm& place = Dtm(View(systemTag));
        if (place.lentCount == 0) return false;
        --place.lentCount;
        return true;
    });
}
