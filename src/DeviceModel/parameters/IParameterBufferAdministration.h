// Manages the working copy of a parameter store. The user edits values in the working copy, and then applies them to
// the store. In function names, the working copy is called the "before image", even though it contains the newer
// values.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    // Creates the working copy. Without a working copy, the user's changes go directly to the store.
    virtual void CreateBeforeImage() = 0;

    // Discards the changes that the user has not applied yet. Returns false if there is no before image (the working
    // copy that the user edits).
    virtual bool RefreshBeforeImage() = 0;

    // These functions apply the user's changes. They return false if there were no changes.
    virtual bool ApplyBeforeImage() = 0;
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies all values to `target`. Reads the working copy if there is one, otherwise the store.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Overwrites all values with those in `source`. Writes to the working copy if there is one, otherwise to the store.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
