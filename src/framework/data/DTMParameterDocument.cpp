#include "framework/data/DTMParameterDocument.h"

#include "common/Conversions.h"
#include "common/StringUtilities.h"
#include "fdt/IChannelConfiguration.h"
#include "framework/IDTMBaseCallback.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/channels/IChannelAdministration.h"
#include "framework/data/BusInformation.h"
#include "framework/data/DeviceType.h"
#include "framework/data/IParameterDocumentOwner.h"
#include "framework/data/PersistenceManager.h"

// Keep the name CDTMParameterDocumentImpl in log entries, because users search their logs for it.

namespace {
constexpr std::u16string_view c_template =
    u"<?xml version='1.0' ?>\n"
    u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'\n"
    u" fdt:storageState='persistent' fdt:dataSetState='default' >\n"
    u"<fdt:DtmDeviceType>\n"
    u"</fdt:DtmDeviceType>\n"
    u"<DtmDevice fdt:tag=''>\n"
    u"</DtmDevice>\n"
    u"</FDT>\n";

// The names of the channel modes. Each name corresponds to one bit of the channel's feature flags, starting with the
// lowest bit, so do not reorder the names.
constexpr std::u16string_view c_channelModes[] = {u"communication", u"moduleSlot", u"processValue"};

XmlNode Append(const XmlNode& parent, std::u16string_view name)
{
    return parent.Append(XmlNode::CreateElement(name, c_fdtDataTypesNamespace));
}

void RemoveFirst(const XmlDocument& document, std::u16string_view path)
{
    if (const XmlNode node = document.SelectOne(path)) node.Remove();
}
} // namespace

void CDTMParameterDocument::Initialize(IParameterDocumentOwner* owner, std::u16string_view xml)
{
    m_owner = owner;
    LoadTemplate(xml.empty() ? c_template : xml);
}

Text CDTMParameterDocument::GetParameters()
try {
    if (m_owner) FillTemplate();
    return GetXML();
} catch (...) {
    RethrowException(u"CDTMParameterDocumentImpl::GetParameters");
}

Text CDTMParameterDocument::GetXML() const { return m_document ? m_document.ToXml() : Text(); }

FdtDataSetState CDTMParameterDocument::GetDataSetState() const
{
    return TextToDataSetState(CXMLUtilities::GetNodeValue(m_document, u"//FDT/@fdt:dataSetState"));
}

void CDTMParameterDocument::SetDataSetState(FdtDataSetState state)
{
    CXMLUtilities::SetNodeValue(m_document, u"//FDT/@fdt:dataSetState", DataSetStateToText(state));
}

Text CDTMParameterDocument::GetTag() const
{
    return CXMLUtilities::GetNodeValue(m_document, u"//FDT/DtmDevice/@fdt:tag");
}

void CDTMParameterDocument::SetTag(std::u16string_view tag)
{
    CXMLUtilities::SetNodeValue(m_document, u"//FDT/DtmDevice/@fdt:tag", tag);
}

bool CDTMParameterDocument::IsModifiedInDevice() const
{
    return CConversions::to_bool(CXMLUtilities::GetNodeValue(m_document, u"//FDT/@fdt:modifiedInDevice"));
}

void CDTMParameterDocument::SetModifiedInDevice(bool isModified)
{
    CXMLUtilities::SetAttributeValue(m_document, u"//FDT", u"fdt:modifiedInDevice",
                                     CConversions::bool_to_string(isModified));
}

void CDTMParameterDocument::GetBusInformation(CBusInformation& busInformation) const { busInformation.Parse(GetXML()); }

void CDTMParameterDocument::SetBusInformation(const CBusInformation& busInformation)
{
    const XmlNode element = busInformation.GetNode();
    RemoveFirst(m_document, u"//BusInformation");
    constexpr std::u16string_view c_before[] = {u"ChannelReferences"};
    CXMLUtilities::AddChildNodeAfter(m_document.SelectOne(u"//DtmDevice"), element, c_before);
}

bool CDTMParameterDocument::HasExportedVariables() const
{
    return CXMLUtilities::HasNode(m_document, u"/FDT/DtmDevice/ExportedVariables");
}

void CDTMParameterDocument::FillTemplate()
try {
    constexpr auto here = u"CDTMParameterDocumentImpl::FillTemplate";
    const IDTMStatus& status = m_owner->GetStatus();
    GetLogger().Log(LogLevel::LibraryTrace, status.GetTag(), here, {});
    if (!m_document) throw CBaseException(here, BaseErrorCode::NotInitialized);

    SetTag(m_owner->GetCallback().Callback_GetTag());
    CXMLUtilities::SetNodeValue(m_document, u"//FDT/@fdt:storageState",
                                m_owner->GetPersistenceManager().IsModified() ? u"transient" : u"persistent");
    SetDataSetState(status.GetDataSetState());
    FillDeviceType();
    FillChannels();
    if (status.GetFdtVersion() != FdtVersion::V1_2) SetModifiedInDevice(status.IsModifiedInDevice());
    m_owner->GetCallback().Callback_FillParameterDocument(*this);
} catch (...) {
    RethrowException(u"CDTMParameterDocumentImpl::FillTemplate");
}

void CDTMParameterDocument::FillDeviceType()
{
    const XmlNode deviceType = m_owner->GetDeviceType().GetNode();
    RemoveFirst(m_document, u"//fdt:DtmDeviceType");
    CXMLUtilities::InsertNode(m_document, u"//FDT", deviceType, CXMLUtilities::Place::First);
}

void CDTMParameterDocument::FillChannels()
{
    RemoveFirst(m_document, u"//DtmDevice/fdt:ChannelReferences");
    const ComPtr<IChannelDictionary> channels = m_owner->GetChannelAdministration().GetChannelDictionary();
    std::int32_t count = 0;
    ThrowIfFailed(channels->GetCount(&count));

    const bool hasTopology = CXMLUtilities::HasNode(m_document, u"//InternalTopology");
    XmlNode references;
    for (std::int32_t position = 1; position <= count; ++position) {
        ComPtr<IFdtChannel> channel;
        channels->GetItem(&Variant(position).Get(), channel.Out());
        if (!channel) continue;
        Bstr path;
        ThrowIfFailed(channel->GetChannelPath(path.Out()));
        const Text id = CStringUtilities::AfterLastOf(path, u"/");
        // Skip the channel if the document's <InternalTopology> element already refers to it.
        if (hasTopology && m_document.SelectOne(u"//fdt:ChannelReference[@idref={}]", {id})) continue;

        if (!references) {
            references = XmlNode::CreateElement(u"fdt:ChannelReferences", c_fdtDataTypesNamespace);
            CXMLUtilities::InsertNode(m_document, u"//DtmDevice", references, CXMLUtilities::Place::First);
        }
        const XmlNode reference = Append(references, u"fdt:ChannelReference");
        reference.SetAttribute(u"idref", id);
        FillChannelInformation(*channel, reference);
    }
}

void CDTMParameterDocument::FillChannelInformation(IFdtChannel& channel, const XmlNode& channelReference)
{
    const auto configuration = ComPtr<IFdtChannel>(&channel).As<IChannelConfiguration>();
    if (!configuration) return;
    std::uint32_t features = 0;
    configuration->GetChannelFeatures(&features);
    Bstr protocols;
    configuration->GetSupportedProtocolsXML(protocols.Out());
    if (protocols.View().empty()) return;

    const XmlNode information = Append(channelReference, u"fdt:ChannelInformation");
    const XmlDocument document = GetXMLLoader().LoadFromString(protocols, true, GetFdtNamespaces());
    XmlNode busCategories;
    for (const XmlNode& supported : document.Select(u"//fdt:BusCategory")) {
        if (!busCategories) busCategories = Append(information, u"fdt:BusCategories");
        Append(busCategories, u"fdt:BusCategory")
            .SetAttribute(u"busCategory", CXMLUtilities::GetAttributeValue(supported, {}, u"busCategory"));
    }
    const XmlNode modes = Append(information, u"fdt:ChannelModes");
    for (std::size_t bit = 0; bit < std::size(c_channelModes); ++bit)
        if (features >> bit & 1) Append(modes, u"fdt:ChannelMode").SetAttribute(u"channelMode", c_channelModes[bit]);
}
