// Manages the before image of a parameter store. The before image is a working copy of all values for the user to edit.
// The changes are later applied to the value buffer or discarded. A store has no before image until CreateBeforeImage
// is called.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    virtual void CreateBeforeImage() = 0;

    // Discards the user's changes by copying the value buffer into the before image. Returns false if there is no
    // before image.
    virtual bool RefreshBeforeImage() = 0;

    // Copy the user's changes from the before image to the value buffer. ApplyParameter copies only the value of the
    // parameter `id`. Both functions return true if the value buffer changed.
    virtual bool ApplyBeforeImage() = 0;
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // CopyBufferTo copies the before image to `target`. CopyBufferFrom replaces the before image with `source`. If
    // there is no before image, both functions use the value buffer instead.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns true if ApplyBeforeImage or ApplyParameter changed a value since the last call of
    // ResetBeforeImageApplied.
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
