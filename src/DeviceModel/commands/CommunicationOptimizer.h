// Lets each read command go out once, though it carries many of the parameters that are wanted: it remembers those
// that are on their way. Any thread may call it, and no failure leaves it.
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
    virtual void RemoveParameter(std::uint32_t parameter) = 0;
    virtual void AddParameter(std::uint32_t parameter) = 0;

    // Whether its read command brings something that is not on its way yet. Then all that it brings is.
    virtual bool IsReadNeeded(std::uint32_t parameter) = 0;

    virtual void Clear() = 0;
    virtual void ForgetReadCommand(std::uint32_t parameter) = 0; // Nothing that its read command brings is on its way.

    // All that the read command of a parameter brings, the parameter among it. Empty if nothing reads it.
    virtual std::set<std::uint32_t> GetReadTogether(std::uint32_t parameter) const = 0;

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
    std::set<std::uint32_t> GetReadTogether(std::uint32_t parameter) const override;

    bool IsMarked(std::uint32_t parameter) const;

private:
    const CTransaction* FindReadTransaction(std::uint32_t parameter) const; // Null if nothing reads it.

    const CCommandSelector& m_selector;
    const CCommandAssembler& m_assembler;

    mutable std::mutex m_mutex; // Guards the marks.
    std::set<std::uint32_t> m_marks;
};
