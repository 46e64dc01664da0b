// Provides access to another DTM in the frame's topology. The proxy gets the other DTM from the frame on first use, and
// releases it in its destructor. Call ReleaseDTM() to release it earlier.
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

    // These functions throw CBaseException with one of these codes:
    //     NotInTopology            The frame does not find the other DTM.
    //     InterfaceNotSupported    The other DTM does not support the call.
    //     ParametersNotAccepted    The other DTM rejects the values.
    ComPtr<IUnknown> LoadDTM();
    void GetParameterDocument(CDTMParameterDocument& document);
    void SetParameterDocument(const CDTMParameterDocument& document);
    void GetBusInformation(CBusInformation& busInformation);

    // Writes the bus information and reads it back. Also throws CBaseException (ParametersNotAccepted) if the other DTM
    // accepted only some of the values.
    void SetBusInformation(const CBusInformation& busInformation);

    void ReleaseDTM();

private:
    ComPtr<IDtmParameter> LoadParameterInterface(const SourceLocation& here);

    IContainerServices& m_frameServices;
    const Text m_systemTag;
    ComPtr<IUnknown> m_dtm;
};
