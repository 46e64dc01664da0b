// The device methods that run before and after a parameter is read, written or edited. They are identified by their
// ids. 0 means that no method runs. The multiplexer does not use them.
#pragma once

#include <cstdint>

class IOperations;

class IParameterAction
{
public:
    virtual ~IParameterAction() = default;

    // `operations` runs the method. A parameter stores only one IOperations object for both edit actions, so the object
    // that was passed last is used.
    virtual void SetPreEditAction(std::uint32_t method, IOperations* operations) = 0;
    virtual std::uint32_t GetPreEditAction() const = 0;
    virtual void SetPostEditAction(std::uint32_t method, IOperations* operations) = 0;
    virtual std::uint32_t GetPostEditAction() const = 0;

    virtual void SetPreReadAction(std::uint32_t method) = 0;
    virtual std::uint32_t GetPreReadAction() const = 0;
    virtual void SetPreWriteAction(std::uint32_t method) = 0;
    virtual std::uint32_t GetPreWriteAction() const = 0;
    virtual void SetPostReadAction(std::uint32_t method) = 0;
    virtual std::uint32_t GetPostReadAction() const = 0;
    virtual void SetPostWriteAction(std::uint32_t method) = 0;
    virtual std::uint32_t GetPostWriteAction() const = 0;
};
