// A DTM below this one in the frame's topology: what it said of itself when it was last asked.
#pragma once

#include "framework/data/BusInformation.h"

#include <memory>

class IContainerServices;

class CLinkedDTM
{
public:
    // The kind of bus information says how the DTM is addressed. False if the DTM cannot be read; that is logged.
    bool Initialize(std::u16string_view systemTag, std::unique_ptr<CBusInformation> busInformation,
                    IContainerServices& container);

    void SetBusInformation(std::u16string_view xml); // Throws CBaseException as CDTMProxy does.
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
