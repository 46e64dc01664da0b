// What a DTM asks of its frame. Any thread may call. Where nothing else is said, a failure is logged and counts as a
// refusal.
#pragma once

#include "fdt/IFdtContainer.h"
#include "platform/ComPtr.h"

#include <vector>

class IContainerServices
{
public:
    // Whether the frame agreed.
    virtual bool OpenActiveXRequest(std::u16string_view functionCall) = 0;
    virtual bool CloseActiveXRequest(std::u16string_view invokeId, bool decoupled) = 0; // Decoupled: it is asked later.
    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

    // Another DTM, null if there is none. Each has to be given back.
    virtual ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view systemTag) = 0;
    virtual bool ReleaseDTMForSystemTag(std::u16string_view systemTag) = 0;

    // Whether the DTM with this tag needs the protocol of its parent.
    virtual bool IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId) = 0;

    // Appends the system tags of the DTMs below a channel of any DTM.
    virtual void GetLinkedDTMs(std::u16string_view systemTag, std::u16string_view channelPath,
                               std::vector<Text>& systemTags) = 0;

    virtual Text UserDialog(std::u16string_view message) = 0; // The answer document; empty without one.
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;   // For the calling thread; null if there is none.

    // The DTMs below a channel of this DTM, by the channel's id. These throw CBaseException.
    virtual void GetChildren(std::u16string_view channelId, std::vector<Text>& systemTags) = 0; // Appends them.
    virtual void DeleteChild(std::u16string_view channelId, std::u16string_view child) = 0;
    virtual Text CreateChild(std::u16string_view channelId, std::u16string_view child) = 0; // The frame's answer.

protected:
    ~IContainerServices() = default;
};
