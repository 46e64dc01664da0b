// Gives CDTMParameterDocument access to the DTM that the document describes.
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
    // Protected and not virtual, so an owner cannot be deleted through this interface. Code that
    // holds an IParameterDocumentOwner uses the object but does not control its lifetime.
    ~IParameterDocumentOwner() = default;
};
