// Tells the user interfaces what to show, and stores the values that the user enters. Thread-safe.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <memory>

class CBrandingManager;
class CUserInfo;

// If an error occurs, functions that return an XML document return an empty document. If `storeId` is invalid, these
// functions throw an exception instead.
class IUIService
{
public:
    virtual ~IUIService() = default;

    // Returns an XML document (ViewData) that describes the controls in `controlListXml` (a ListOfControls document).
    virtual Text GetViewData(std::uint32_t storeId, std::u16string_view controlListXml) = 0;

    // Returns an XML document (ViewData) that describes all controls in the view `viewId`.
    virtual Text GetViewData(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                             std::uint32_t viewId) = 0;

    // Returns the navigation menu of a user interface. Each menu entry contains the id of a view.
    virtual Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId) = 0;

    virtual Text GetViewLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t storeId,
                                          std::uint32_t viewId) = 0;

    // The next two functions return an XML document (ControlData) with everything a control needs to show a parameter.
    virtual Text GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId,
                                         ParameterControlType& type) = 0;
    virtual Text GetParameterDescription(std::uint32_t storeId, std::uint32_t parameterId) = 0;

    // Returns an error message, or an empty string on success.
    virtual Text SetEngineeringValue(std::uint32_t storeId, std::uint32_t parameterId, std::u16string_view value) = 0;

    // These functions run the device methods that are attached to the edited parameters (see IParameterAction).
    virtual void ExecutePreEditActions(std::uint32_t storeId, std::u16string_view layoutXml, std::uint32_t viewId) = 0;
    virtual void ExecutePreEditActions(std::uint32_t storeId, std::u16string_view controlListXml) = 0;
    virtual void ExecutePostEditAction(std::uint32_t storeId, std::uint32_t parameterId) = 0;

    // Call this only during initialization. If `builder` is null, all parameter descriptions are empty.
    virtual void SetParameterDescriptionBuilder(std::unique_ptr<IParameterDescriptionBuilder> builder) = 0;
    virtual void SetBrandingManager(const CBrandingManager* branding) = 0;

    // Shows values from the device as unavailable if they are older than `seconds`.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};
