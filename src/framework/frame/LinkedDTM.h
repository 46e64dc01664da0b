// A DTM that is connected to a channel in the frame's topology. Stores the data that the DTM returned when it was last
// read.
#pragma once

#include "framework/data/BusInformation.h"

#include <memory>

class IContainerServices;

class CLinkedDTM
{
public:
    // The type of `busInformation` must match the protocol of the DTM. If the DTM cannot be read, logs the error and
    // returns false.
    bool Initialize(std::u16string_view systemTag, std::unique_ptr<CBusInformation> busInformation,
                    IContainerServices& container);

    void SetBusInformation(std::u16string_view xml); // Throws CBaseException, like CDTMProxy.
    Text GetBusInformation() const { return m_busInformation->BuildXML(); }
    const Text& GetTag() const { return m_tag; }
    const Text& GetDeviceTypeName() const { return m_deviceTypeName; }

private:
    bool Load();

    IContainerServices* m_container = nullptr;
    Text m_systemTag;
    std::unique_ptr<CBusInformation> m_busInformation;
    Text m_tag;
    Text m_deviceTypeName;
};
