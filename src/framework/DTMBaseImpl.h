// The parts that every DTM has, and how they know each other.
#pragma once

#include "framework/DTMStatus.h"
#include "framework/OnlineStateObserver.h"
#include "framework/base/MessageDecoupler.h"
#include "framework/channels/DTMChannels.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/DeviceType.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/FrameInterfaces.h"
#include "framework/frame/FrameNotification.h"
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

    // Throws CBaseException if the DTM cannot live; nothing of it is left then.
    void Initialize(const std::filesystem::path& libraryFolder, IUnknown& self, IParameterDocumentOwner& dtm);

    // The parts stay, because a call may still be on its way through them; but they know no frame any more.
    void Terminate();

    void WaitUntilTold(std::chrono::milliseconds longest) // See CDTMBase.
    {
        notification.WaitUntilTold(longest);
        m_onlineStateObserver.WaitUntilTold(longest);
    }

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
    Text textLanguage;     // That of the texts after this DTM's last change. They may lack the one that it asked for.
    bool isReleasing = false; // PrepareToRelease is under way, and nothing leads back.

private:
    IDTMBaseCallback& m_callback;
    COnlineStateObserver m_onlineStateObserver;
};
