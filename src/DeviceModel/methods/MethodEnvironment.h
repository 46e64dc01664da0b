// Gives device methods access to the device model and to the user interfaces.
#pragma once

#include "DeviceModel/parameters/ParameterInitializerCustom.h"
#include "platform/Text.h"

#include <cstdint>

class CBaseLibraryInterfaces;
class CCommandAssembler;
class CMethodStore;
class IHARTCommunication;
class IIdentificationService;
class IParameters;

class CMethodEnvironment
{
public:
    // Some device methods work on a copy of the parameter store. `createParameters` adds the device-specific parameters
    // to this copy.
    CMethodEnvironment(CBaseLibraryInterfaces& interfaces, IParameters& parameters, ICommonServices& services,
                       IIdentificationService& identification, CreateParametersFunction createParameters)
        : m_baseLibraryInterfaces(interfaces),
          m_parameters(parameters),
          m_services(services),
          m_identification(identification),
          m_createParameters(std::move(createParameters))
    {
    }
    virtual ~CMethodEnvironment() = default;
    CMethodEnvironment(const CMethodEnvironment&) = delete;
    CMethodEnvironment& operator=(const CMethodEnvironment&) = delete;

    CBaseLibraryInterfaces& GetBaseLibraryInterfaces() const { return m_baseLibraryInterfaces; }
    IParameters& GetParameters() const { return m_parameters; }
    ICommonServices& GetCommonServices() const { return m_services; }
    IIdentificationService& GetIdentificationService() const { return m_identification; }
    const CreateParametersFunction& GetCreateParametersFunction() const { return m_createParameters; }

    // The constructor of COperations calls SetOperations(). Until then, GetMethodStore() throws an exception and
    // GetOperations() returns null.
    CMethodStore& GetMethodStore() const;
    IOperations* GetOperations() const { return m_methodRunner; }
    void SetOperations(IOperations& operations, CMethodStore& store);

    // If `progId` is empty, shows the page in all open user interfaces.
    void ShowPage(std::u16string_view progId, std::u16string_view pageXml) const;

    // Returns 0 if the user interface is not open. The id changes each time the user interface is opened.
    std::uint32_t FindUserInterfaceId(std::u16string_view progId) const;
    void NotifyMethodEnded(std::u16string_view progId) const;

private:
    CBaseLibraryInterfaces& m_baseLibraryInterfaces;
    IParameters& m_parameters;
    ICommonServices& m_services;
    IIdentificationService& m_identification;
    const CreateParametersFunction m_createParameters;
    CMethodStore* m_methodStore = nullptr;
    IOperations* m_methodRunner = nullptr;
};

class CHARTMethodEnvironment final : public CMethodEnvironment
{
public:
    template <typename... Arguments>
    CHARTMethodEnvironment(IHARTCommunication& communication, const CCommandAssembler& commands,
                           Arguments&&... arguments)
        : CMethodEnvironment(std::forward<Arguments>(arguments)...),
          m_communication(communication),
          m_commandAssembler(commands)
    {
    }

    IHARTCommunication& GetCommunication() const { return m_communication; }
    const CCommandAssembler& GetCommandAssembler() const { return m_commandAssembler; }

private:
    IHARTCommunication& m_communication;
    const CCommandAssembler& m_commandAssembler;
};
