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

    // Disconnects the components from the frame application. Does not destroy them, because COM methods may still be
    // using them.
    void Terminate();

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
    Text cachedInformationDocument; // Describes the DTM to the frame application. Empty until the frame requests it.

    // Differs from the requested language if that language is not available.
    Text lastLoadedTextLanguage;

    bool isReleasing = false; // Set while CDTMBase::ShutDownForRelease() is running.

private:
    IDTMBaseCallback& m_callback;
    COnlineStateObserver m_onlineStateObserver;
};
