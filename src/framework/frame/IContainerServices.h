// Sends requests to the frame. Thread-safe. Errors are logged and treated as if the frame had rejected the request.
#pragma once

#include "fdt/IFdtContainer.h"
#include "platform/ComPtr.h"

#include <vector>

class IContainerServices
{
public:
    virtual bool OpenActiveXRequest(std::u16string_view functionCall) = 0;

    // Asks the frame to close the control `invokeId`. If `sendLater` is true, the request is queued for the DTM's
    // thread, and the return value only says whether it was queued.
    virtual bool CloseActiveXRequest(std::u16string_view invokeId, bool sendLater) = 0;

    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

    // `systemTag` is the string by which the frame identifies the DTM. Returns null if the DTM is not available.
    virtual ComPtr<IUnknown> GetDTMForSystemTag(std::u16string_view systemTag) = 0;

    // Call this for every DTM that GetDTMForSystemTag() returned. Otherwise, the frame cannot shut down that DTM.
    virtual bool ReleaseDTMForSystemTag(std::u16string_view systemTag) = 0;

    // Returns true if the DTM `systemTag` requires the protocol `protocolId`.
    virtual bool IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId) = 0;

    // Appends the system tags of all DTMs that are connected to the channel `channelPath` of the DTM `parentSystemTag`.
    virtual void GetLinkedDTMs(std::u16string_view parentSystemTag, std::u16string_view channelPath,
                               std::vector<Text>& linkedSystemTags) = 0;

    // Asks the frame to show a message to the user. Returns the document with the user's answer, or an empty string on
    // failure.
    virtual Text UserDialog(std::u16string_view messageDocument) = 0;

    // Returns a pointer that only the calling thread may use, or null if there is no frame.
    virtual ComPtr<IFdtContainer> GetContainer() const = 0;

    // Appends the system tags of the child DTMs that are connected to this DTM's channel `channelId`. Throws
    // CBaseException on failure.
    virtual void GetChildren(std::u16string_view channelId, std::vector<Text>& childSystemTags) = 0;

    // The frame defines the format of `child` and of the text that CreateChild() returns. DeleteChild() and
    // CreateChild() throw CBaseException on failure.
    virtual void DeleteChild(std::u16string_view channelId, std::u16string_view child) = 0;
    virtual Text CreateChild(std::u16string_view channelId, std::u16string_view child) = 0;

protected:
    ~IContainerServices() = default;
};
