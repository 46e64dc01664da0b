/*
 * Owns the logger and the name lookup and hands them out as references, which are valid while this
 * object lives.
 */
#pragma once

#include "DeviceModel/DeviceModelLogger.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/LookupService.h"

class CCommonServices final : public ICommonServices
{
public:
    IDeviceModelLogger& GetDeviceModelLogger() override { return m_logger; }
    INameLookup& GetNameLookup() override { return m_nameLookup; }

private:
    CDeviceModelLogger m_logger;
    CLookupService m_nameLookup;
};
