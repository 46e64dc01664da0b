// Provides access to another DTM in the frame application's topology, and releases that DTM in the destructor.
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

    // Throws CBaseException (NotInTopology) if the frame application cannot provide the DTM.
    ComPtr<IUnknown> LoadDTM();

    // These functions load the DTM if necessary, and throw CBaseException on failure.
    void GetParameterDocument(CDTMParameterDocument& document);
    void SetParameterDocument(const CDTMParameterDocument& document);
    void GetBusInformation(CBusInformation& busInformation);

    // Throws CBaseException (ParametersNotAccepted) if the DTM does not accept all values.
    void SetBusInformation(const CBusInformation& busInformation);

    void ReleaseDTM();

private:
    ComPtr<IDtmParameter> LoadParameterInterface(const SourceLocation& here);

    IContainerServices& m_frameServices;
    const Text m_systemTag;
    ComPtr<IUnknown> m_dtm;
};
