// Manages the working copy of a parameter store, in which the user edits values before applying them. The function
// names call this working copy the "before image".
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    // Creates the working copy that the user edits (the "before image"). A new store does not have a working copy.
    virtual void CreateBeforeImage() = 0;

    // Discards all changes that the user has not applied yet. Returns false if there is no working copy.
    virtual bool RefreshBeforeImage() = 0;

    // Applies the user's changes. Returns false if there were no changes.
    virtual bool ApplyBeforeImage() = 0;

    // Like ApplyBeforeImage(), but for a single parameter.
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies all values to `target`, including the user's unapplied changes.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Replaces the values in the working copy. If there is no working copy, replaces the applied values instead.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns true if any of the user's changes have been applied since the last call to ResetBeforeImageApplied().
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
