// Manages the before image of a parameter store. The before image is a working copy of all values for the user to edit.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    virtual void CreateBeforeImage() = 0; // A new store has no before image.

    // Discards the user's changes by copying the value buffer into the before image. Returns false if there is no
    // before image.
    virtual bool RefreshBeforeImage() = 0;

    // Copies the before image, which contains the user's changes, to the value buffer. Returns true if the value buffer
    // changed.
    virtual bool ApplyBeforeImage() = 0;

    // Like ApplyBeforeImage, but for a single parameter.
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies the before image to `target`. If there is no before image, copies the value buffer.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Replaces the before image with `source`. If there is no before image, replaces the value buffer.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns true if ApplyBeforeImage or ApplyParameter has changed a value. ResetBeforeImageApplied sets the result
    // back to false.
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
