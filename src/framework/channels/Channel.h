// A channel through which child DTMs communicate with their devices.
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
        ScanAndCommunication = 1, // The channel supports communication, scans and child DTMs.
        CommunicationOnly = 2,    // The channel lacks the interfaces for scans and for managing child DTMs.
        Protectable = 4           // The frame application can write-protect the channel. SetParameterXML() then fails.
    };

    // The arguments must stay valid until Detach() is called. The pointers may be null.
    CChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler, CChannelCallbackBase* callback,
             const std::uint32_t* channelNumber);

    // Disconnects the channel from the DTM. Must be called before the DTM is destroyed.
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
    HRESULT UnnamedMethod7(BSTR, VARIANT_BOOL* result) override;
    HRESULT GetFunctionBlockData(BSTR, BSTR* functionBlockData) override;

    // IFdtChannelSubTopology and IFdtChannelSubTopology2
    HRESULT ScanRequest(BSTR reference, VARIANT_BOOL* result) override;
    HRESULT ValidateAddChild(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT ValidateRemoveChild(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT OnAddChild(BSTR systemTag) override;
    HRESULT OnRemoveChild(BSTR systemTag) override;
    HRESULT SetChildrenAddresses(BSTR deviceList, BSTR* newDeviceList) override;

    // These functions run the body of a COM method. They log exceptions and still return S_OK. A VARIANT_BOOL `*result`
    // is VARIANT_FALSE unless `work` changes it.
    HRESULT RunAndLogErrors(const std::function<void()>& work);
    HRESULT RunAndReturnResult(BSTR* result, const std::function<void(Text& output)>& work);
    HRESULT RunAndReturnResult(VARIANT_BOOL* result, const std::function<void()>& work);
    HRESULT ForwardToJobHandler(DTMCondition condition, VARIANT_BOOL* result,
                                const std::function<void(IJobHandlerBase&)>& work);

    CDTMBase& GetDTM() const; // Throws CBaseException (NotInitialized) if the channel has been detached.
    Text GetDTMTag() const;   // Returns "" if the channel has been detached.
    void VerifyCondition(DTMCondition condition) const;
    IRepository& GetRepository() const;

    bool IsProtected();
    bool IsProtocolSupported(std::u16string_view protocolId) const;
    void VerifyProtocolSupported(std::u16string_view protocolId) const;
    void VerifyChildProtocols(CDTMProxy& child) const;

    Text GetRepositoryKey(std::u16string_view name) const;
    void StoreProperty(std::u16string_view name, std::u16string_view value);
    void StoreProperties(const XmlDocument& parameters);
    void CopyPropertiesToDocument(const XmlDocument& parameters) const;
    Text BuildParameterXML() const;

    const std::uint32_t m_features;

    // These three pointers are null once Detach() has been called.
    CDTMBase* m_dtm;
    IJobHandlerBase* m_jobHandler;
    CChannelCallbackBase* m_callback;
    const std::uint32_t* const m_channelNumber;
    Text m_id;
    XmlDocument m_parameters;
    const XmlDocument m_protocols;
};
