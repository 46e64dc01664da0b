// The objects that the upload and download services use. They must outlive both services.
#pragma once

class CPersistenceManager;
class IAuditService;
class ICommonServices;
class ICommunication;
class IContainerServices;
class IDTMNotification;
class IDTMStatus;
class IIdentificationService;
class IParameters;

struct CUpDownLoadEnvironment
{
    ICommunication& communication;
    IParameters& parameters;
    ICommonServices& services;
    IDTMNotification& notification;
    IIdentificationService& identification;
    IDTMStatus& dtmStatus;
    CPersistenceManager& persistence;
    IAuditService& audit;
    IContainerServices& container;
};
