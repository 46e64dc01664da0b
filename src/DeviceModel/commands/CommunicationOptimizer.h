// Avoids unnecessary read commands. One read command returns the values of many parameters, so it needs to be sent only
// once if several of these parameters are requested.
//
// The optimizer marks the parameters that have been requested but not received yet. All functions are thread-safe and
// do not throw.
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
    // Remove or set the mark of a parameter. AddParameter must be called when the parameter has been requested, and
    // RemoveParameter when the device has sent it.
    virtual void RemoveParameter(std::uint32_t parameter) = 0;
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Returns true if the read command of `parameter` must be sent, because its response contains at least one
    // parameter that is not marked yet. Also marks all parameters in the response.
    //
    // If this function returns true, the caller must send the command or call ForgetReadCommand. Otherwise the
    // parameters stay marked and are never read.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    // Clear() resets the optimizer, so that all parameters can be requested again. ForgetReadCommand does the same only
    // for the parameters that the read command of `parameter` returns.
    virtual void Clear() = 0;
    virtual void ForgetReadCommand(std::uint32_t parameter) = 0;

    // Returns all parameters that are read by the same command as `parameter`, including `parameter` itself. Parameters
    // that the command selects by an index are not included. Returns an empty set if no command reads `parameter`.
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

    void RemoveParameter(std::uint32_t parameter) override;
    void AddParameter(std::uint32_t parameter) override;
    bool IsReadNeeded(std::uint32_t parameter) override;
    void Clear() override;
    void ForgetReadCommand(std::uint32_t parameter) override;
    std::set<std::uint32_t> GetParametersOfReadCommand(std::uint32_t parameter) const override;

    bool IsMarked(std::uint32_t parameter) const;

private:
    const CTransaction* FindReadTransaction(std::uint32_t parameter) const; // Returns null if no command reads it.

    const CCommandSelector& m_selector;
    const CCommandAssembler& m_assembler;

    mutable std::mutex m_mutex;                 // Guards m_markedParameters.
    std::set<std::uint32_t> m_markedParameters; // The ids of the parameters that have been requested but not received.
};
