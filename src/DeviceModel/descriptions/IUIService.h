// Provides the content of the DTM's user interfaces: the layouts and the data of the controls. Also stores the values
// that the user enters, and runs edit actions.
//
// All documents are in the user's language. After an error, the document is empty. Functions that return a document
// throw an exception if the id of the store is unknown. Thread-safe.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <memory>

class CBrandingManager;
class CUserInfo;

class IUIService
{
public:
    virtual ~IUIService() = default;

    // Return a ViewData document, which contains the data of several controls. `controls` is a ListOfControls document.
    // The second function returns the data of all controls in one view of a user interface.
    virtual Text GetViewData(std::uint32_t store, std::u16string_view controls) = 0;
    virtual Text GetViewData(const CUserInfo& user, std::u16string_view progId, std::uint32_t store,
                             std::uint32_t view) = 0;

    // Return the layout of a user interface. GetLayoutDescription returns the navigation, and GetViewLayoutDescription
    // returns one view.
    virtual Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t store) = 0;
    virtual Text GetViewLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t store,
                                          std::uint32_t view) = 0;

    // Return the ControlData document that describes a parameter.
    virtual Text GetParameterDescription(std::uint32_t store, std::uint32_t parameter, DescriptionType& type) = 0;
    virtual Text GetParameterDescription(std::uint32_t store, std::uint32_t parameter) = 0;

    // Stores a value that the user has entered. Returns an empty string if the value is valid, otherwise an error text.
    // The event for the audit trail is cached until the changes in the store are committed. See
    // IAuditService::CacheEvent.
    virtual Text SetEngineeringValue(std::uint32_t store, std::uint32_t parameter, std::u16string_view value) = 0;

    // Run the methods that the device description defines as edit actions. ExecutePreEditActions must be called before
    // the user edits the parameters in a view of `layout`, or the parameters in the ListOfControls document `controls`.
    // ExecutePostEditAction must be called after the user has edited a parameter.
    virtual void ExecutePreEditActions(std::uint32_t store, std::u16string_view layout, std::uint32_t view) = 0;
    virtual void ExecutePreEditActions(std::uint32_t store, std::u16string_view controls) = 0;
    virtual void ExecutePostEditAction(std::uint32_t store, std::uint32_t parameter) = 0;

    // Must be called during the initialization. If `builder` is null, the descriptions of all parameters are empty.
    virtual void SetParameterDescriptionBuilder(std::unique_ptr<IParameterDescriptionBuilder> builder) = 0;
    virtual void SetBrandingManager(const CBrandingManager* branding) = 0;

    // Values in the online store that are older than `seconds` are shown as not available.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};
