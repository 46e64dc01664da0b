// A parameter document uses this interface to read the current state of the DTM that it describes.
#pragma once

class CDeviceType;
class CPersistenceManager;
class IChannelAdministration;
class IDTMBaseCallback;
class IDTMStatus;

class IParameterDocumentOwner
{
public:
    virtual IDTMStatus& GetStatus() = 0;
    virtual IDTMBaseCallback& GetCallback() = 0;
    virtual IChannelAdministration& GetChannelAdministration() = 0;
    virtual CPersistenceManager& GetPersistenceManager() = 0;
    virtual CDeviceType& GetDeviceType() = 0;

protected:
    ~IParameterDocumentOwner() = default;
};
