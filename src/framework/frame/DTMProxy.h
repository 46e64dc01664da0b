// Another DTM of the frame's topology. It is borrowed from the frame when first needed, and given back at the end.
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

    // Throw CBaseException: NotInTopology, InterfaceNotSupported, ParametersNotAccepted.
    ComPtr<IUnknown> LoadDTM();
    void GetParameterDocument(CDTMParameterDocument& document);
    void SetParameterDocument(const CDTMParameterDocument& document);
    void GetBusInformation(CBusInformation& busInformation);
    void SetBusInformation(const CBusInformation& busInformation); // Also checks that the other DTM kept it.

    void ReleaseDTM();

private:
    ComPtr<IDtmParameter> LoadParameterInterface(const SourceLocation& here);

    IContainerServices& m_container;
    const Text m_systemTag;
    ComPtr<IUnknown> m_dtm;
};
