// Owns the components that every DTM has, and connects them to each other.
#pragma once

#include "framework/DTMStatus.h"
#include "framework/OnlineStateObserver.h"
#include "framework/base/MessageDecoupler.h"
#include "framework/channels/DTMChannels.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/DeviceType.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/FrameInterfaces.h"
#include "framework/frame/FrameNotifier.h"
#include "framework/frame/FrameServices.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/LinkedDTMList.h"
#include "framework/frame/UIManager.h"
#include "framework/frame/UserInfo.h"

class CDTMBaseImpl
{
public:
    explicit CDTMBaseImpl(IDTMBaseCallback& callback)
        : status(callback, persistence, userInterfaces, notification),
          m_callback(callback)
    {
    }

    // If initialization fails, calls Terminate() and rethrows the exception.
    void Initialize(const std::filesystem::path& libraryFolder, IUnknown& self, IParameterDocumentOwner& dtm);

    // Disconnects the components from the frame. They are destroyed later, because a COM method of the DTM may still be
    // using them.
    void Terminate();

    // Waits until the frame has received all queued notifications. There are two queues, and `timeout` applies to each.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout)
    {
        notification.WaitUntilFrameNotified(timeout);
        m_onlineStateObserver.WaitUntilFrameNotified(timeout);
    }

    void SetUserInfo(std::u16string_view xml); // Throws CBaseException if `xml` is invalid.
    void SetDeviceType(const CDeviceType& type);

    CMessageDecoupler decoupler;
    FrameInterfaces frame;
    DTMChannels channels;
    CLinkedDTMList linkedDTMs;
    CPersistenceManager persistence;
    CDeviceType deviceType;
    CDTMParameterDocument parameters;
    CFunctionManager functions;
    CUIManager userInterfaces;
    CUserInfo userInfo;
    DTMStatus status;
    FrameNotifier notification{frame, status, userInterfaces, functions};
    FrameServices frameServices{frame, status, channels, decoupler};
    Text cachedInformationDocument; // Describes the DTM to the frame. Empty until the frame requests it.

    // The language that this DTM loaded last. It may no longer be the current one, because all DTMs share the
    // translated texts.
    Text lastLoadedTextLanguage;
    bool isReleasing = false; // True while CDTMBase::ShutDownForRelease() is running.

private:
    IDTMBaseCallback& m_callback;
    COnlineStateObserver m_onlineStateObserver;
};
