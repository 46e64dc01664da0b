// Tells the DTM's user interfaces what to show: the layout of their pages, and the parameters on them. Also stores the
// values that the user enters.
//
// Most functions return an XML document with texts in the user's language. If an error occurs, the document is empty.
// `store` is the id of a parameter store. If there is no such store, functions that return a document throw an
// exception. Thread-safe.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <memory>

class CBrandingManager;
class CUserInfo;

class IUIService
{
public:
    virtual ~IUIService() = default;

    // Return a ViewData document, which describes the values in several controls. The first function describes the
    // controls in the ListOfControls document `controls`. The second function describes all controls in a view of a
    // user interface.
    virtual Text GetViewData(std::uint32_t store, std::u16string_view controls) = 0;
    virtual Text GetViewData(const CUserInfo& user, std::u16string_view progId, std::uint32_t store,
                             std::uint32_t view) = 0;

    // GetLayoutDescription returns the navigation menu of a user interface. GetViewLayoutDescription returns the layout
    // of one view, which the user can open in the navigation menu.
    virtual Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t store) = 0;
    virtual Text GetViewLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t store,
                                          std::uint32_t view) = 0;

    // Return the ControlData document that describes a parameter.
    virtual Text GetParameterDescription(std::uint32_t store, std::uint32_t parameter, DescriptionType& type) = 0;
    virtual Text GetParameterDescription(std::uint32_t store, std::uint32_t parameter) = 0;

    // Stores a value that the user has entered. Returns an empty string if the value is valid, otherwise an error
    // message. The change is added to the audit trail when the user applies it (see IAuditService::CacheEvent).
    virtual Text SetEngineeringValue(std::uint32_t store, std::uint32_t parameter, std::u16string_view value) = 0;

    // A parameter can have edit actions: device methods that run before and after the user edits the parameter. Call
    // ExecutePreEditActions before the user edits parameters, either those in a view of `layout`, or those in the
    // ListOfControls document `controls`. Call ExecutePostEditAction after the user has edited a parameter.
    virtual void ExecutePreEditActions(std::uint32_t store, std::u16string_view layout, std::uint32_t view) = 0;
    virtual void ExecutePreEditActions(std::uint32_t store, std::u16string_view controls) = 0;
    virtual void ExecutePostEditAction(std::uint32_t store, std::uint32_t parameter) = 0;

    // Replaces the standard description builder. May only be called during the initialization. If `builder` is null,
    // the descriptions of all parameters are empty.
    virtual void SetParameterDescriptionBuilder(std::unique_ptr<IParameterDescriptionBuilder> builder) = 0;
    virtual void SetBrandingManager(const CBrandingManager* branding) = 0;

    // If a device value is older than `seconds`, it is shown as not available.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};
