// Avoids sending the same read command several times. One read command returns many parameters, so it needs to be sent
// only once even if several of them are requested.
//
// The optimizer keeps a set of pending parameters, which have been requested but not received yet. Thread-safe. No
// function throws.
#pragma once

#include <cstdint>
#include <mutex>
#include <set>

class CCommandAssembler;
class CCommandSelector;
class CTransaction;

class ICommunicationOptimizer
{
public:
    virtual void RemoveParameter(std::uint32_t receivedParameter) = 0; // Call this when the value arrives.
    virtual void AddParameter(std::uint32_t requestedParameter) = 0;   // Call this when you request the value.

    // Returns true if the caller must send the command that reads `parameter`. All parameters in the response are then
    // pending. If the caller does not send the command after all, it must call ForgetReadCommand, otherwise these
    // parameters are never read.
    //
    // Returns false if no command reads `parameter`, or if all parameters in the response are already pending.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    virtual void Clear() = 0; // Forgets all pending parameters, so that they can be requested again.

    // Forgets the pending parameters in the response of the command that reads `parameter`.
    virtual void ForgetReadCommand(std::uint32_t parameter) = 0;

    // Returns the parameters in the response of the command that reads `parameter`, except array and collection
    // elements. Returns an empty set if there is no such command.
    virtual std::set<std::uint32_t> GetParametersOfReadCommand(std::uint32_t parameter) const = 0;

protected:
    ~ICommunicationOptimizer() = default;
};

class CCommunicationOptimizer final : public ICommunicationOptimizer
{
public:
    CCommunicationOptimizer(const CCommandSelector& selector, const CCommandAssembler& assembler)
        : m_selector(selector),
          m_assembler(assembler)
    {
    }

    void RemoveParameter(std::uint32_t receivedParameter) override;
    void AddParameter(std::uint32_t requestedParameter) override;
    bool IsReadNeeded(std::uint32_t parameter) override;
    void Clear() override;
    void ForgetReadCommand(std::uint32_t parameter) override;
    std::set<std::uint32_t> GetParametersOfReadCommand(std::uint32_t parameter) const override;

    bool IsMarked(std::uint32_t parameter) const; // Returns true if the parameter is pending.

private:
    const CTransaction* FindReadTransaction(std::uint32_t parameter) const; // Returns null if no command reads it.

    const CCommandSelector& m_selector;
    const CCommandAssembler& m_assembler;

    mutable std::mutex m_mutex; // Guards the member below.
    std::set<std::uint32_t> m_pendingParameters;
};
