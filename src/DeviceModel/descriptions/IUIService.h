// Generates the XML documents that tell the DTM's user interfaces what to show, and stores the values that the user
// enters.
//
// Functions that return a document throw an exception if there is no parameter store `storeId`. After any other error,
// the document is empty. All text is in the user's language. Thread-safe.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <memory>

class CBrandingManager;
class CUserInfo;

class IUIService
{
public:
    virtual ~IUIService() = default;

    // Returns a ViewData document that describes the controls in `controlListXml`, a ListOfControls document.
    virtual Text GetViewData(std::uint32_t storeId, std::u16string_view controlListXml) = 0;

    // Returns a ViewData document that describes all controls in a view.
    virtual Text GetViewData(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                             std::uint32_t viewId) = 0;

    // Returns the navigation menu of a user interface. It contains the ids of the views.
    virtual Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId) = 0;

    // Returns the layout of one view.
    virtual Text GetViewLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                                          std::uint32_t viewId) = 0;

    // Both functions return the ControlData document that describes a parameter.
    virtual Text GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId, DescriptionType& type) = 0;
    virtual Text GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId) = 0;

    // Stores a value that the user entered. Returns an empty string if the value is valid, otherwise an error message.
    // The change appears in the audit trail once the user applies it.
    virtual Text SetEngineeringValue(std::uint32_t storeId, std::uint32_t parameterId, std::u16string_view value) = 0;

    // Edit actions are device methods that run before or after the user edits a parameter. The first two functions run
    // the actions of several parameters: those in a view, or those in a ListOfControls document.
    virtual void ExecutePreEditActions(std::uint32_t storeId, std::u16string_view layoutXml, std::uint32_t viewId) = 0;
    virtual void ExecutePreEditActions(std::uint32_t storeId, std::u16string_view controlListXml) = 0;
    virtual void ExecutePostEditAction(std::uint32_t storeId, std::uint32_t parameterId) = 0;

    // Replaces the default builder. May only be called during initialization. If `builder` is null, all parameter
    // descriptions are empty.
    virtual void SetParameterDescriptionBuilder(std::unique_ptr<IParameterDescriptionBuilder> builder) = 0;
    virtual void SetBrandingManager(const CBrandingManager* branding) = 0;

    // Device values that were received more than `seconds` ago are shown as unavailable.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};
