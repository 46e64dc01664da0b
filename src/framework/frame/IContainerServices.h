// The requests that a DTM sends to its frame. Thread-safe. Unless a comment says otherwise, failures are logged, and
// the caller receives the same result as if the frame had rejected the request.
#pragma once

#include "fdt/IFdtContainer.h"
#include "platform/ComPtr.h"

#include <vector>

class IContainerServices
{
public:
    // Return true if the frame has accepted the request. If `decoupled` is true, CloseActiveXRequest only posts the
    // request, and returns before the frame receives it.
    virtual bool OpenActiveXRequest(std::u16string_view functionCall) = 0;
    virtual bool CloseActiveXRequest(std::u16string_view invokeId, bool decoupled) = 0;
    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

    // Returns another DTM, or null if it is not available. Call ReleaseDTMForSystemTag when the DTM is no longer
    // needed.
    virtual ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view systemTag) = 0;
    virtual bool ReleaseDTMForSystemTag(std::u16string_view systemTag) = 0;

    // Returns true if the DTM with this system tag requires this protocol.
    virtual bool IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId) = 0;

    // Appends the system tags of the DTMs that are connected to a channel. The channel can belong to any DTM.
    virtual void GetLinkedDTMs(std::u16string_view systemTag, std::u16string_view channelPath,
                               std::vector<Text>& systemTags) = 0;

    // Returns the response document of the frame, or an empty string after a failure.
    virtual Text UserDialog(std::u16string_view message) = 0;

    // Returns a pointer for the calling thread, or null if there is no frame.
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;

    // Manage the DTMs that are connected to a channel of this DTM. These functions throw CBaseException. GetChildren
    // appends to `systemTags`. CreateChild returns the response of the frame.
    virtual void GetChildren(std::u16string_view channelId, std::vector<Text>& systemTags) = 0;
    virtual void DeleteChild(std::u16string_view channelId, std::u16string_view child) = 0;
    virtual Text CreateChild(std::u16string_view channelId, std::u16string_view child) = 0;

protected:
    ~IContainerServices() = default;
};
