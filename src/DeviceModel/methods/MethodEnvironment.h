// Gives the methods of a device access to the device model.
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
    // `table` creates the parameters of a store. Methods that work on a copy of the parameter store need this function.
    CMethodEnvironment(CBaseLibraryInterfaces& interfaces, IParameters& parameters, ICommonServices& services,
                       IIdentificationService& identification, ParameterTable table)
        : m_interfaces(interfaces),
          m_parameters(parameters),
          m_services(services),
          m_identification(identification),
          m_table(std::move(table))
    {
    }
    virtual ~CMethodEnvironment() = default;
    CMethodEnvironment(const CMethodEnvironment&) = delete;
    CMethodEnvironment& operator=(const CMethodEnvironment&) = delete;

    CBaseLibraryInterfaces& GetBaseLibraryInterfaces() const { return m_interfaces; }
    IParameters& GetParameters() const { return m_parameters; }
    ICommonServices& GetCommonServices() const { return m_services; }
    IIdentificationService& GetIdentificationService() const { return m_identification; }
    const ParameterTable& GetParameterTable() const { return m_table; }

    // The constructor of COperations calls SetOperations. Before this call, GetMethodStore throws an exception and
    // GetOperations returns null.
    CMethodStore& GetMethodStore() const;
    IOperations* GetOperations() const { return m_operations; }
    void SetOperations(IOperations& operations, CMethodStore& store);

    // Shows a page of a method in the user interface `progId`. If `progId` is empty, all open user interfaces show the
    // page.
    void ShowPage(std::u16string_view progId, std::u16string_view page) const;

    // Returns a unique id of the user interface `progId`, or 0 if this user interface is not open. If the user
    // interface is closed and opened again, it has a new id.
    std::uint32_t FindUserInterface(std::u16string_view progId) const;
    void NotifyMethodEnded(std::u16string_view progId) const;

private:
    CBaseLibraryInterfaces& m_interfaces;
    IParameters& m_parameters;
    ICommonServices& m_services;
    IIdentificationService& m_identification;
    const ParameterTable m_table;
    CMethodStore* m_store = nullptr;
    IOperations* m_operations = nullptr;
};

class CHARTMethodEnvironment final : public CMethodEnvironment
{
public:
    template <typename... Arguments>
    CHARTMethodEnvironment(IHARTCommunication& communication, const CCommandAssembler& commands,
                           Arguments&&... arguments)
        : CMethodEnvironment(std::forward<Arguments>(arguments)...),
          m_communication(communication),
          m_commands(commands)
    {
    }

    IHARTCommunication& GetCommunication() const { return m_communication; }
    const CCommandAssembler& GetCommands() const { return m_commands; }

private:
    IHARTCommunication& m_communication;
    const CCommandAssembler& m_commands;
};
