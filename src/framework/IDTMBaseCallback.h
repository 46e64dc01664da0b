// The hooks by which the framework lets a particular DTM take part.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class CDTMParameterDocument;
class CDeviceType;

// What Callback_StatusChanged tells of.
enum class DTMStatusItem : std::int32_t
{
    State = 1,
    Loading, // The device type of the data set is accepted; the rest follows.
    Loaded,  // Or failed to.
    Saving,
    Saved, // Or failed to be.
    SystemGuiLabel
};

class IDTMBaseCallback
{
public:
    virtual bool Callback_IsDeviceTypeSupported(const CDeviceType& deviceType) = 0;

    // The DTM has its device type, new or loaded: time to register what belongs to the data set.
    virtual void Callback_Initialize(const CDeviceType& deviceType) = 0;

    virtual Text Callback_GetTag() const = 0; // Names the DTM for its users and in the log.

    // The document holds what every DTM has; the hook adds the rest.
    virtual void Callback_FillParameterDocument(CDTMParameterDocument& document) = 0;

    virtual void Callback_StatusChanged(DTMStatusItem item) = 0;

protected:
    ~IDTMBaseCallback() = default;
};
