// A channel of the DTM. The frame reads and writes the channel's parameters, child DTMs communicate through the
// channel, and the DTM configures it.
//
// The frame or a child DTM may keep a reference to a channel after the DTM has been destroyed. Therefore the DTM
// detaches its channels when it shuts down. A detached channel rejects all requests that need the DTM.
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
        Scan = 1,          // Communication, scans and child DTMs.
        Communication = 2, // Communication only.
        Protection = 4     // Additional parameters for the protection of the channel.
    };

    // `jobHandler`, `callback` and `number` may be null. The channel passes `number` to the job handler with each
    // request. All arguments must remain valid until Detach is called.
    CChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler, CChannelCallbackBase* callback,
             const std::uint32_t* number);

    void Detach();

private:
    bool OffersInterface(const GUID& interfaceId) const override;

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

    // The interface methods use these functions to run code that may throw. If `work` throws an exception, the
    // functions log the exception and return S_OK, and `result` keeps the value that it had at that moment. If `result`
    // is null, the functions return E_POINTER. ForwardToJobHandler also checks whether the DTM's state allows the
    // request.
    HRESULT RunAndLogErrors(const std::function<void()>& work);
    HRESULT ReturnResult(BSTR* result, const std::function<void(Text& answer)>& work);
    HRESULT ReturnResult(VARIANT_BOOL* result, const std::function<void()>& work);
    HRESULT ForwardToJobHandler(DTMCondition condition, VARIANT_BOOL* result,
                                const std::function<void(IJobHandlerBase&)>& work);

    CDTMBase& Owner() const; // Throws CBaseException (NotInitialized) if the channel has been detached.
    Text Tag() const;        // Returns the tag of the DTM, for log entries.
    void VerifyCondition(DTMCondition condition) const;
    IRepository& Properties() const;

    bool IsProtected();
    bool IsProtocolSupported(std::u16string_view protocolId) const;
    void VerifyProtocolSupported(std::u16string_view protocolId) const;
    void VerifyChildProtocols(CDTMProxy& child) const;

    Text PropertyKey(std::u16string_view name) const;
    void StoreProperty(std::u16string_view name, std::u16string_view value);
    void StoreProperties(const XmlDocument& parameters);
    void WriteProperties(const XmlDocument& parameters) const;
    Text GetCurrentParameters() const;

    const std::uint32_t m_features;
    CDTMBase* m_owner; // Detach sets this pointer and the next two to null.
    IJobHandlerBase* m_jobHandler;
    CChannelCallbackBase* m_callback;
    const std::uint32_t* const m_number;
    Text m_id;
    XmlDocument m_parameters;
    const XmlDocument m_protocols;
};
