// The device methods that run before and after a parameter is read, written or edited. Id 0 = none.
#pragma once

#include <cstdint>

class IOperations;

class IParameterAction
{
public:
    virtual ~IParameterAction() = default;

    // `operations` runs the device methods. Pass the same object to SetPreEditAction and SetPostEditAction, because the
    // parameter stores only the last object.
    virtual void SetPreEditAction(std::uint32_t methodId, IOperations* operations) = 0;
    virtual std::uint32_t GetPreEditAction() const = 0;
    virtual void SetPostEditAction(std::uint32_t methodId, IOperations* operations) = 0;
    virtual std::uint32_t GetPostEditAction() const = 0;

    virtual void SetPreReadAction(std::uint32_t methodId) = 0;
    virtual std::uint32_t GetPreReadAction() const = 0;
    virtual void SetPreWriteAction(std::uint32_t methodId) = 0;
    virtual std::uint32_t GetPreWriteAction() const = 0;
    virtual void SetPostReadAction(std::uint32_t methodId) = 0;
    virtual std::uint32_t GetPostReadAction() const = 0;
    virtual void SetPostWriteAction(std::uint32_t methodId) = 0;
    virtual std::uint32_t GetPostWriteAction() const = 0;
};
