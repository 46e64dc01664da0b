// The before image of a parameter store: a working copy of all its values. There is none until it is created.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    virtual void CreateBeforeImage() = 0;
    virtual bool RefreshBeforeImage() = 0;             // Drops all changes in it. False without a before image.
    virtual bool ApplyBeforeImage() = 0;               // Answers whether values have changed.
    virtual bool ApplyParameter(std::uint32_t id) = 0; // This one alone; all other changes wait on.
    virtual bool DiffersFromBeforeImage() const = 0;

    // The before image, or without one the value buffer.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Whether values have changed by being applied since the last reset.
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
