// Forwards a DTM's requests to its frame application through COM.
#pragma once

#include "framework/DTMState.h"
#include "framework/base/SourceLocation.h"
#include "framework/frame/IContainerServices.h"

class CMessageDecoupler;
class DTMChannels;
class FrameInterfaces;
class IDTMStatus;
struct IFdtTopology;

class FrameServices final : public IContainerServices
{
public:
    FrameServices(const FrameInterfaces& frameInterfaces, IDTMStatus& status, const DTMChannels& channels,
                  CMessageDecoupler& decoupler)
        : m_frameInterfaces(frameInterfaces),
          m_status(status),
          m_channels(channels),
          m_closeRequestPoster(decoupler)
    {
    }

    // The number of GetDTMForSystemTag() calls in this process without a matching ReleaseDTMForSystemTag() call.
    // Includes failed calls.
    static std::int32_t GetUnreleasedLookupCount();

    bool OpenActiveXRequest(std::u16string_view functionCall) override;
    bool CloseActiveXRequest(std::u16string_view invokeId, bool sendLater) override;
    bool LockDataSet() override;
    bool UnlockDataSet() override;
    ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view systemTag) override;
    bool ReleaseDTMForSystemTag(std::u16string_view systemTag) override;
    bool IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId) override;
    void GetLinkedDTMs(std::u16string_view parentSystemTag, std::u16string_view channelPath,
                       std::vector<Text>& linkedSystemTags) override;
    Text UserDialog(std::u16string_view messageDocument) override;
    ComPtr<IFdtContainer> GetContainer() const override;
    void GetChildren(std::u16string_view channelId, std::vector<Text>& childSystemTags) override;
    void DeleteChild(std::u16string_view channelId, std::u16string_view child) override;
    Text CreateChild(std::u16string_view channelId, std::u16string_view child) override;

private:
    using DataSetMethod = HRESULT (IFdtContainer::*)(BSTR systemTag, VARIANT_BOOL* result);
    bool CallDataSetMethod(const SourceLocation& here, DTMOutgoingCondition condition, DataSetMethod method,
                           std::u16string_view successMessage, std::u16string_view failureMessage) const;
    bool RequiresProtocol(const ComPtr<IUnknown>& dtm, std::u16string_view protocolId) const;

    // Throws if the frame application has no IFdtTopology.
    ComPtr<IFdtTopology> GetTopology(const SourceLocation& here) const;
    Bstr GetChannelPath(std::u16string_view channelId) const;
    void LogWarning(const SourceLocation& here, std::u16string_view message, std::u16string_view detail = {}) const;

    const FrameInterfaces& m_frameInterfaces;
    IDTMStatus& m_status;
    const DTMChannels& m_channels;
    CMessageDecoupler& m_closeRequestPoster;
};
