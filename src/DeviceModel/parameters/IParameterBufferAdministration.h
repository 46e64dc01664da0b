// Manages the working copy of a parameter store. The working copy, also called "before image", contains the changes
// that the user has not applied yet.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    // Creates the working copy that the user edits. A new store does not have one.
    virtual void CreateBeforeImage() = 0;

    // Discards all changes that the user has not applied yet. Returns false if there is no working copy.
    virtual bool RefreshBeforeImage() = 0;

    // Applies the user's changes, which are in the "before image" (the working copy). Returns true if any applied value
    // changed.
    virtual bool ApplyBeforeImage() = 0;

    // Like ApplyBeforeImage, but for a single parameter.
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies all values of the working copy to `target`. If there is no working copy, copies the applied values.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Replaces the values that the user is editing, for example with those of a saved data set. If there is no working
    // copy, replaces the applied values.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns true if any of the user's changes have been applied since the last call of ResetBeforeImageApplied.
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
