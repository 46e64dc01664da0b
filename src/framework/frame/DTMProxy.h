// Provides access to another DTM in the frame's topology. The proxy gets that DTM from the frame on first use. The
// destructor releases it, unless ReleaseDTM() has already done so.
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

    // These functions throw CBaseException if the frame does not find the other DTM (NotInTopology), or if that DTM
    // does not support the call (InterfaceNotSupported) or rejects the values (ParametersNotAccepted).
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
