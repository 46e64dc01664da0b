// Manages the working copy of a parameter store. The user edits values in the working copy, and then applies them to
// the store. In function names, the working copy is called the "before image".
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    // Creates the working copy that the user edits. Despite the name "before image", the working copy contains the
    // newer values. A new store does not have a working copy.
    virtual void CreateBeforeImage() = 0;

    // Discards the user's unapplied changes by copying the applied values to the working copy. Returns false if the
    // store has no working copy.
    virtual bool RefreshBeforeImage() = 0;

    // Applies the user's changes. Returns false if there were no changes.
    virtual bool ApplyBeforeImage() = 0;

    // Like ApplyBeforeImage(), but for a single parameter.
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies all values to `target`, including the user's unapplied changes.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Copies all values from `source` to the working copy, where the user can edit them. If the store has no working
    // copy, copies the values directly to the store.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns true if any of the user's changes have been applied since the last call to ResetBeforeImageApplied().
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
