// The parts that every DTM has, and how they know each other.
#pragma once

#include "framework/DTMChannels.h"
#include "framework/DTMParameterDocument.h"
#include "framework/DTMStatus.h"
#include "framework/DeviceType.h"
#include "framework/FrameInterfaces.h"
#include "framework/FrameNotification.h"
#include "framework/FrameServices.h"
#include "framework/FunctionManager.h"
#include "framework/LinkedDTMList.h"
#include "framework/MessageDecoupler.h"
#include "framework/OnlineStateObserver.h"
#include "framework/PersistenceManager.h"
#include "framework/UIManager.h"
#include "framework/UserInfo.h"

class CDTMBaseImpl
{
public:
    explicit CDTMBaseImpl(IDTMBaseCallback& callback)
        : status(callback, persistence, userInterfaces, notification),
          m_callback(callback)
    {
    }

    // Throws CBaseException if the DTM cannot live; nothing of it is left then.
    void Initialize(const std::filesystem::path& libraryFolder, IParameterDocumentOwner& dtm);

    // The parts stay, because a call may still be on its way through them; but they know no frame any more.
    void Terminate();

    void SetUserInfo(std::u16string_view xml); // Throws CBaseException.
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
    FrameNotification notification{frame, status, userInterfaces, functions};
    FrameServices services{frame, status, channels, decoupler};
    Text informationCache; // The information document, once it is made.

private:
    IDTMBaseCallback& m_callback;
    COnlineStateObserver m_onlineStateObserver;
};
