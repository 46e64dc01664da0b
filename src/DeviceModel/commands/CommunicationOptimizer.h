// Avoids unnecessary read commands. One read command returns many parameters, so it needs to be sent only once if
// several of these parameters are requested.
//
// The optimizer marks each parameter that has been requested but not received yet. All functions are thread-safe and do
// not throw.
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
    // Remove or set the mark of a single parameter.
    virtual void RemoveParameter(std::uint32_t parameter) = 0;
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Returns true if the response to the read command of `parameter` contains a parameter that is not marked yet. Also
    // marks all parameters in the response. If this function returns true, the caller must send the command or call
    // ForgetReadCommand. Otherwise the parameters stay marked and are not read again.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    // Clear removes all marks. ForgetReadCommand removes the marks of all parameters that the read command of
    // `parameter` returns.
    virtual void Clear() = 0;
    virtual void ForgetReadCommand(std::uint32_t parameter) = 0;

    // Returns all parameters that the read command of `parameter` returns, including `parameter` itself, but without
    // indexed parameters. Returns an empty set if no command reads the parameter.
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
    const CTransaction* FindReadTransaction(std::uint32_t parameter) const; // Returns null if there is no read command.

    const CCommandSelector& m_selector;
    const CCommandAssembler& m_assembler;

    mutable std::mutex m_mutex;      // Guards m_marks.
    std::set<std::uint32_t> m_marks; // The ids of the marked parameters.
};
