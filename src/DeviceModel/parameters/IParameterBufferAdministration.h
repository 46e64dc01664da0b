// Creates, applies and discards the user's working copy of a parameter store. The functions call this copy the "before
// image".
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

class IParameterBufferAdministration
{
public:
    // Creates the working copy that the user edits. A new store does not have one.
    virtual void CreateBeforeImage() = 0;

    // Undoes all changes that the user has not applied yet. Returns false if there is no working copy, so there was
    // nothing to undo.
    virtual bool RefreshBeforeImage() = 0;

    // Copies the before image, which contains the user's changes, to the applied values. Returns true if the applied
    // values changed.
    virtual bool ApplyBeforeImage() = 0;

    // Like ApplyBeforeImage, but for a single parameter.
    virtual bool ApplyParameter(std::uint32_t id) = 0;

    virtual bool DiffersFromBeforeImage() const = 0;

    // Copies the values that the user is editing to `target`, or the applied values if there is no working copy.
    virtual void CopyBufferTo(CBinaryBuffer& target) const = 0;

    // Fills the user's working copy from `source`, for example when a saved data set is loaded. Without a working copy,
    // this changes the applied values directly.
    virtual void CopyBufferFrom(const CBinaryBuffer& source) = 0;

    // Returns true if any of the user's changes have been applied since the last call of ResetBeforeImageApplied.
    virtual bool WasBeforeImageApplied() const = 0;
    virtual void ResetBeforeImageApplied() = 0;

protected:
    ~IParameterBufferAdministration() = default;
};
