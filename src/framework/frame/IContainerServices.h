// Sends requests to the frame application. Thread-safe. Errors are not thrown unless noted below.
#pragma once

#include "fdt/IFdtContainer.h"
#include "platform/ComPtr.h"

#include <vector>

class IContainerServices
{
public:
    virtual bool OpenActiveXRequest(std::u16string_view functionCall) = 0;

    // If `sendLater` is true, only queues the request.
    virtual bool CloseActiveXRequest(std::u16string_view invokeId, bool sendLater) = 0;

    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

    // Returns null if the DTM is not available. Call ReleaseDTMForSystemTag() once for each successful call.
    virtual ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view systemTag) = 0;
    virtual bool ReleaseDTMForSystemTag(std::u16string_view systemTag) = 0;

    virtual bool IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId) = 0;

    // Appends the system tags of the DTMs that are connected to the channel.
    virtual void GetLinkedDTMs(std::u16string_view parentSystemTag, std::u16string_view channelPath,
                               std::vector<Text>& linkedSystemTags) = 0;

    // Shows a message to the user. Returns the user's answer as XML, or an empty string on failure.
    virtual Text UserDialog(std::u16string_view messageDocument) = 0;

    // Returns null if there is no frame application. Do not pass the pointer to another thread.
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;

    // These functions manage the DTMs that are connected to a channel of this DTM, and throw CBaseException on failure.
    // The frame application defines the format of `child` and of the result of CreateChild().
    virtual void GetChildren(std::u16string_view channelId, std::vector<Text>& childSystemTags) = 0;
    virtual void DeleteChild(std::u16string_view channelId, std::u16string_view child) = 0;
    virtual Text CreateChild(std::u16string_view channelId, std::u16string_view child) = 0;

protected:
    ~IContainerServices() = default;
};
