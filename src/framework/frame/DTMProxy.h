// Provides access to another DTM in the frame's topology. Requests that DTM from the frame when it is first needed.
// ReleaseDTM and the destructor return it to the frame.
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
    CDTMProxy(IContainerServices& container, std::u16string_view systemTag)
        : m_container(container),
          m_systemTag(systemTag)
    {
    }
    CDTMProxy(const CDTMProxy&) = delete;
    CDTMProxy& operator=(const CDTMProxy&) = delete;
    ~CDTMProxy() { ReleaseDTM(); }

    const Text& GetSystemTag() const { return m_systemTag; }

    // Throw CBaseException, for example with the error code NotInTopology, InterfaceNotSupported or
    // ParametersNotAccepted.
    ComPtr<IUnknown> LoadDTM();
    void GetParameterDocument(CDTMParameterDocument& document);
    void SetParameterDocument(const CDTMParameterDocument& document);
    void GetBusInformation(CBusInformation& busInformation);

    // Reads the bus information back afterwards, and also throws if the other DTM has not accepted all values.
    void SetBusInformation(const CBusInformation& busInformation);

    void ReleaseDTM();

private:
    ComPtr<IDtmParameter> LoadParameterInterface(const SourceLocation& here);

    IContainerServices& m_container;
    const Text m_systemTag;
    ComPtr<IUnknown> m_dtm;
};
