// Manages the before image of a parameter store. The before image is a working copy of all values. It contains the
// user's changes until they are applied to the value buffer. There is no before image until CreateBeforeImage is
// called.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    virtual void CreateBeforeImage() = 0;

    // Discards all changes in the before image. Returns false if there is no before image.
    virtual bool RefreshBeforeImage() = 0;

    // Copy all values, or the value of one parameter, from the before image to the value buffer. Return true if this
    // has changed the value buffer.
    virtual bool ApplyBeforeImage() = 0;
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Read or replace the whole before image. If there is no before image, these functions use the value buffer.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns whether ApplyBeforeImage or ApplyParameter has changed a value since the last reset.
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
