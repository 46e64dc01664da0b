// Manages the working copy of a parameter store. The user edits values in the working copy, and then applies them to
// the store. In function names, the working copy is called the "before image", although it contains the newer values.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    // Creates the working copy that the user edits. A new store does not have a working copy yet.
    virtual void CreateBeforeImage() = 0;

    // Discards the user's unapplied changes. Returns false if the store has no working copy.
    virtual bool RefreshBeforeImage() = 0;

    // These functions apply the user's changes. They return false if there were no changes.
    virtual bool ApplyBeforeImage() = 0;
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies all values to `target`, including the user's unapplied changes.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Copies all values to the working copy, or directly to the store if there is no working copy.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
