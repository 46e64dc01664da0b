// Another DTM that is connected to a channel. The getters may return outdated values.
#pragma once

#include "framework/data/BusInformation.h"

#include <memory>

class IContainerServices;

class CLinkedDTM
{
public:
    // Reads the device's data from the DTM. Create `busInformation` with CreateBusInformation().
    bool Initialize(std::u16string_view systemTag, std::unique_ptr<CBusInformation> busInformation,
                    IContainerServices& frameServices);

    void SetBusInformation(std::u16string_view xml); // Throws CBaseException if the DTM rejects any of the values.
    Text GetBusInformation() const { return m_busInformation->BuildXML(); }
    const Text& GetTag() const { return m_deviceTag; }
    const Text& GetDeviceTypeName() const { return m_deviceTypeName; }

private:
    bool ReadDtmData();

    IContainerServices* m_frameServices = nullptr;
    Text m_systemTag;
    std::unique_ptr<CBusInformation> m_busInformation;
    Text m_deviceTag;
    Text m_deviceTypeName;
};
