// Prevents sending the same command again for each parameter that it reads. Thread-safe. Never throws.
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
    virtual void RemoveParameter(std::uint32_t receivedParameter) = 0; // Call this when the value has arrived.
    virtual void AddParameter(std::uint32_t requestedParameter) = 0;   // Call this when the value has been requested.

    // Returns true if the command that reads `parameter` still has to be sent. In that case, the caller must send it,
    // because all parameters in its response are now marked as requested.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    // Forgets which parameters have been requested, so that they can all be requested again.
    virtual void Clear() = 0;

    // Allows the read command for `parameter` to be sent again, for example because sending it failed. This applies to
    // all parameters in its response.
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
