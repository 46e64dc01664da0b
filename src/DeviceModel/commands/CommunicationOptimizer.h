// Prevents duplicate read commands: remembers which parameters have been requested but have not arrived yet.
// Thread-safe. Never throws.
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
    virtual void RemoveParameter(std::uint32_t receivedParameter) = 0;
    virtual void AddParameter(std::uint32_t requestedParameter) = 0;

    // Returns true if the caller must send the command that reads `parameter`. Also marks every parameter in the
    // command's response as requested, so that the command is not sent twice.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    // These functions allow parameters to be requested again, for example after a read command failed. Clear() applies
    // to all parameters, ForgetReadCommand() only to those that are read by the same command as `parameter`.
    virtual void Clear() = 0;
    virtual void ForgetReadCommand(std::uint32_t parameter) = 0;

    // Finds the command that reads `parameter`, and returns all parameters that the command reads, except for elements
    // of arrays and collections.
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

    bool IsMarked(std::uint32_t parameter) const; // Returns true if the value was requested but has not arrived yet.

private:
    // Returns null if no command reads `parameter`.
    const CTransaction* FindReadTransaction(std::uint32_t parameter) const;

    const CCommandSelector& m_selector;
    const CCommandAssembler& m_assembler;

    mutable std::mutex m_mutex;                  // Guards the member below.
    std::set<std::uint32_t> m_pendingParameters; // Parameters that have been requested but have not arrived yet.
};
