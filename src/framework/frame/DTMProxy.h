// Provides access to another DTM in the frame's topology, and releases that DTM in the destructor.
#pragma once

#include "framework/base/SourceLocation.h"
#include "platform/ComPtr.h"
#include "platform/Text.h"

class CBusInformation;
class CDTMParameterDocument;
class IContainerServices;
struct IDtmParameter;

class CDTMProxy
{
public:
    CDTMProxy(IContainerServices& frameServices, std::u16string_view systemTag)
        : m_frameServices(frameServices),
          m_systemTag(systemTag)
    {
    }
    CDTMProxy(const CDTMProxy&) = delete;
    CDTMProxy& operator=(const CDTMProxy&) = delete;
    ~CDTMProxy() { ReleaseDTM(); }

    const Text& GetSystemTag() const { return m_systemTag; }

    // These functions throw CBaseException:
    //     NotInTopology            The frame provides no DTM with this system tag.
    //     InterfaceNotSupported    The DTM has no IDtmParameter interface.
    //     ParametersNotAccepted    The DTM rejected the values.
    ComPtr<IUnknown> LoadDTM();
    void GetParameterDocument(CDTMParameterDocument& document);
    void SetParameterDocument(const CDTMParameterDocument& document);
    void GetBusInformation(CBusInformation& busInformation);

    // Writes the values and reads them back. Throws CBaseException (ParametersNotAccepted) if any value was not
    // accepted.
    void SetBusInformation(const CBusInformation& busInformation);

    void ReleaseDTM();

private:
    ComPtr<IDtmParameter> LoadParameterInterface(const SourceLocation& here);

    IContainerServices& m_frameServices;
    const Text m_systemTag;
    ComPtr<IUnknown> m_dtm;
};
