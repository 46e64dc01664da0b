// Remembers which parameters were requested, so that a command that reads several parameters is sent only once.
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
    // The list of parameters whose values were requested but have not arrived yet.
    virtual void RemoveParameter(std::uint32_t receivedParameter) = 0;
    virtual void AddParameter(std::uint32_t requestedParameter) = 0;

    // Returns true if the caller must now send the command that reads `parameter`. The parameters in the response are
    // then marked as requested, so that other callers do not request them again.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    // Forgets which parameters have been requested, so that they can all be requested again.
    virtual void Clear() = 0;

    // Call this if the read command for `parameter` must be sent again, for example because it failed. All parameters
    // in the command's response can then be requested again.
    virtual void ForgetReadCommand(std::uint32_t parameter) = 0;

    // Returns the parameters that are read by the same command as `parameter`, without array and collection elements.
    // Returns an empty set if no command reads `parameter`.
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
