// Manages the before image of a parameter store. The before image is a working copy of all values. The user edits this
// copy, and the changes are then applied to the value buffer or discarded. A store has no before image until
// CreateBeforeImage is called.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    virtual void CreateBeforeImage() = 0;

    // Discards all changes that the user has not applied yet. Returns false if there is no before image.
    virtual bool RefreshBeforeImage() = 0;

    // Apply the user's changes: copy all values, or only the value of one parameter, from the before image to the value
    // buffer. Return true if the value buffer has changed.
    virtual bool ApplyBeforeImage() = 0;
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copy all values from the before image to `target`, or from `source` to the before image. If there is no before
    // image, use the value buffer instead.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns true if ApplyBeforeImage or ApplyParameter has changed a value since the last reset.
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
