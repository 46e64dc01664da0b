// Manages the working copy of a parameter store. The user edits values in the working copy, and then applies them to
// the store.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    // Creates the working copy that the user edits. The function names call this copy the "before image", even though
    // it contains the newer values. Without a working copy, the user's changes go directly to the store.
    virtual void CreateBeforeImage() = 0;

    // Discards the user's unapplied changes by resetting the working copy to the values in the store. Returns false if
    // there is no working copy.
    virtual bool RefreshBeforeImage() = 0;

    // Both functions copy the user's changes from the working copy to the store. They return false if there were no
    // changes.
    virtual bool ApplyBeforeImage() = 0;
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies all values to `target`, including changes that the user has not applied yet.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Copies all values from `source` to the working copy, or to the store if there is no working copy.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
