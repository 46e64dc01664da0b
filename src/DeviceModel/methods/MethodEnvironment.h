// What the methods of a device may use of its device model.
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
    // The table creates the parameters of the device, for methods that work on a copy of them.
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

    // They come with the operations, which own the store.
    CMethodStore& GetMethodStore() const; // Throws before.
    IOperations* GetOperations() const { return m_operations; }
    void SetOperations(IOperations& operations, CMethodStore& store);

    // Shows a page of a method. Without a ProgID every open user interface gets it.
    void ShowPage(std::u16string_view progId, std::u16string_view page) const;
    std::uint32_t FindWindow(std::u16string_view progId) const; // Its number. 0: nobody sees the pages.
    void SignalEnd(std::u16string_view progId) const;           // The method has ended.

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
