// Prevents duplicate requests when one command reads several parameters. Thread-safe, and no function throws.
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
    virtual void RemoveParameter(std::uint32_t receivedParameter) = 0; // Records that the value has arrived.
    virtual void AddParameter(std::uint32_t requestedParameter) = 0;   // Records that the value was requested.

    // Returns true if the caller must send the command that reads `parameter`. Marks all parameters in that command's
    // response as requested.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    virtual void Clear() = 0; // Allows all parameters to be requested again.

    // Call this if the read command for `parameter` was not sent, or must be sent again. The parameters in its response
    // can then be requested again.
    virtual void ForgetReadCommand(std::uint32_t parameter) = 0;

    // Returns the parameters in the response of the command that reads `parameter`, except array and collection
    // elements. Empty if there is no such command.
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

    bool IsMarked(std::uint32_t parameter) const; // Returns true if the value was requested, but has not arrived yet.

private:
    const CTransaction* FindReadTransaction(std::uint32_t parameter) const; // Returns null if no command reads it.

    const CCommandSelector& m_selector;
    const CCommandAssembler& m_assembler;

    mutable std::mutex m_mutex;                  // Guards the member below.
    std::set<std::uint32_t> m_pendingParameters; // Requested, but not received yet.
};
