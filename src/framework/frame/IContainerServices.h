// The requests that a DTM sends to its frame. Thread-safe. Unless a comment says otherwise, failures are logged, and
// the functions return the same result as if the frame had rejected the request.
//
// The frame identifies each DTM by a unique string, the system tag.
#pragma once

#include "fdt/IFdtContainer.h"
#include "platform/ComPtr.h"

#include <vector>

class IContainerServices
{
public:
    // These functions return true if the frame has accepted the request. If `decoupled` is true, CloseActiveXRequest
    // does not wait for the frame. It returns true as soon as the request has been posted.
    virtual bool OpenActiveXRequest(std::u16string_view functionCall) = 0;
    virtual bool CloseActiveXRequest(std::u16string_view invokeId, bool decoupled) = 0;
    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

    // Returns the DTM with this system tag, or null if that DTM is not available. Call ReleaseDTMForSystemTag when the
    // DTM is no longer needed.
    virtual ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view systemTag) = 0;
    virtual bool ReleaseDTMForSystemTag(std::u16string_view systemTag) = 0;

    // Returns true if the DTM with this system tag requires this protocol.
    virtual bool IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId) = 0;

    // Appends the system tags of all DTMs that are connected to a channel. `systemTag` identifies the DTM that the
    // channel belongs to.
    virtual void GetLinkedDTMs(std::u16string_view systemTag, std::u16string_view channelPath,
                               std::vector<Text>& systemTags) = 0;

    // Asks the frame to show a message to the user. `message` is an XML document. Returns the frame's response
    // document, or an empty string after a failure.
    virtual Text UserDialog(std::u16string_view message) = 0;

    // Returns a pointer for the calling thread, or null if there is no frame.
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;

    // These functions manage the child DTMs that are connected to a channel of this DTM. They throw CBaseException on
    // failure. GetChildren appends the system tags of the child DTMs. `child` is passed to the frame unchanged, and
    // CreateChild returns the frame's response.
    virtual void GetChildren(std::u16string_view channelId, std::vector<Text>& systemTags) = 0;
    virtual void DeleteChild(std::u16string_view channelId, std::u16string_view child) = 0;
    virtual Text CreateChild(std::u16string_view channelId, std::u16string_view child) = 0;

protected:
    ~IContainerServices() = default;
};
