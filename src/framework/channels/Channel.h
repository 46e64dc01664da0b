// One channel of the DTM. The frame reads and writes its parameters, the children below it communicate through it, and
// the DTM configures it.
//
// A child or the frame may keep a channel longer than the DTM lives. The DTM then detaches it, and whatever it is asked
// is refused.
#pragma once

#include "fdt/IChannelConfiguration.h"
#include "fdt/IFdtChannel.h"
#include "fdt/IFdtChannelScan.h"
#include "fdt/IFdtChannelSubTopology.h"
#include "fdt/IFdtChannelSubTopology2.h"
#include "fdt/IFdtCommunication.h"
#include "fdt/IFdtFunctionBlockData.h"
#include "framework/DTMState.h"
#include "framework/base/BaseErrorCode.h"
#include "framework/base/SourceLocation.h"
#include "platform/ComObject.h"
#include "platform/Xml.h"

#include <functional>

class CChannelCallbackBase;
class CDTMBase;
class CDTMProxy;
class IJobHandlerBase;
class IRepository;

class CChannel final
    : public ComObject<IChannelConfiguration, IFdtChannel, IFdtChannelSubTopology, IFdtChannelSubTopology2,
                       IFdtCommunication, IFdtFunctionBlockData, IFdtChannelScan>
{
public:
    enum Feature : std::uint32_t
    {
        Scan = 1, // Communication with scan and children.
        Communication = 2,
        Protection = 4 // The channel has the parameters for it.
    };

    // All but the owner may be null. `number` is the channel's for the job handler.
    CChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler, CChannelCallbackBase* callback,
             const std::uint32_t* number);

    void Detach();

private:
    bool Offers(const GUID& interfaceId) const override;

    // IChannelConfiguration
    HRESULT SetParameterXML(BSTR parameters) override;
    HRESULT GetParameterXML(BSTR* parameters) override;
    HRESULT IsChannelProtected(VARIANT_BOOL* isProtected) override;
    HRESULT GetChannelFeatures(std::uint32_t* features) override;
    HRESULT GetChannelId(BSTR* channelId) override;
    HRESULT SetChannelId(BSTR channelId) override;
    HRESULT GetChannelTag(BSTR* channelTag) override;
    HRESULT SetChannelTag(BSTR channelTag) override;
    HRESULT GetSupportedProtocolsXML(BSTR* protocols) override;
    HRESULT AddSupportedProtocol(BSTR protocolId, BSTR protocolName) override;

    // IFdtChannel
    HRESULT GetChannelPath(BSTR* channelPath) override;
    HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* parameters) override;
    HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR parameters, VARIANT_BOOL* result) override;

    // IFdtCommunication
    HRESULT Abort(BSTR request) override;
    HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* result) override;
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override;
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override;
    HRESULT GetSupportedProtocols(BSTR* protocols) override;
    HRESULT SequenceBegin(BSTR request, VARIANT_BOOL* result) override;
    HRESULT SequenceStart(BSTR request, VARIANT_BOOL* result) override;
    HRESULT SequenceEnd(BSTR request, VARIANT_BOOL* result) override;

    // IFdtChannelScan, IFdtFunctionBlockData
    HRESULT ScanRequest(BSTR reference, BSTR request, VARIANT_BOOL* result) override;
    HRESULT CancelAction(BSTR reference, VARIANT_BOOL* result) override;
    HRESULT Slot7(BSTR, VARIANT_BOOL* result) override;
    HRESULT Slot8(BSTR, BSTR* functionBlockData) override;

    // IFdtChannelSubTopology and IFdtChannelSubTopology2
    HRESULT ScanRequest(BSTR reference, VARIANT_BOOL* result) override;
    HRESULT ValidateAddChild(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT ValidateRemoveChild(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT OnAddChild(BSTR systemTag) override;
    HRESULT OnRemoveChild(BSTR systemTag) override;
    HRESULT SetChildrenAddresses(BSTR deviceList, BSTR* newDeviceList) override;

    // The roads of the methods: a failure is logged, and the caller gets what stands in the result by then.
    HRESULT Guard(const std::function<void()>& work);
    HRESULT Answer(BSTR* result, const std::function<void(Text& answer)>& work);
    HRESULT Answer(VARIANT_BOOL* result, const std::function<void()>& work);
    HRESULT Forward(DTMCondition condition, VARIANT_BOOL* result, const std::function<void(IJobHandlerBase&)>& work);

    CDTMBase& Owner() const; // Throws CBaseException once the channel is detached.
    Text Tag() const;        // Of the DTM, for the log.
    void VerifyCondition(DTMCondition condition) const;
    IRepository& Properties() const;

    bool IsProtected();
    bool IsProtocolSupported(std::u16string_view protocolId) const;
    void RequireProtocol(std::u16string_view protocolId) const;
    void RequireFittingBusCategory(CDTMProxy& child) const;

    Text PropertyKey(std::u16string_view name) const;
    void StoreProperty(std::u16string_view name, std::u16string_view value);
    void StoreProperties(const XmlDocument& parameters);
    void WriteProperties(const XmlDocument& parameters) const;
    Text GetCurrentParameters() const;

    const std::uint32_t m_features;
    CDTMBase* m_owner; // Null once it is detached, like the next two.
    IJobHandlerBase* m_jobHandler;
    CChannelCallbackBase* m_callback;
    const std::uint32_t* const m_number;
    Text m_id;
    XmlDocument m_parameters;
    const XmlDocument m_protocols;
};
