// What the DTM's user interfaces show: layouts, the data of their controls, and what becomes of an entered value. Every
// answer is a document in the user's language; after a failure it is an empty one. Stores go by their ids, an unknown
// one throws. Any thread may ask.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <memory>

class CBrandingManager;
class CUserInfo;

class IUIService
{
public:
    virtual ~IUIService() = default;

    // A ViewData document for a ListOfControls document, or for a view of the layout that the user gets.
    virtual Text GetViewData(std::uint32_t store, std::u16string_view controls) = 0;
    virtual Text GetViewData(const CUserInfo& user, std::u16string_view progId, std::uint32_t store,
                             std::uint32_t view) = 0;

    // The first one has the navigation, the second one the view.
    virtual Text GetLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t store) = 0;
    virtual Text GetViewLayoutDescription(const CUserInfo& user, std::u16string_view progId, std::uint32_t store,
                                          std::uint32_t view) = 0;

    // A ControlData document.
    virtual Text GetParameterDescription(std::uint32_t store, std::uint32_t parameter, DescriptionType& type) = 0;
    virtual Text GetParameterDescription(std::uint32_t store, std::uint32_t parameter) = 0;

    // Empty if the value was taken; then the audit trail's event waits with the store's others. Else the reason.
    virtual Text SetEngineeringValue(std::uint32_t store, std::uint32_t parameter, std::u16string_view value) = 0;

    // The methods to run before the parameters of a view or of a ListOfControls document are edited, and after one was.
    virtual void ExecutePreEditActions(std::uint32_t store, std::u16string_view layout, std::uint32_t view) = 0;
    virtual void ExecutePreEditActions(std::uint32_t store, std::u16string_view controls) = 0;
    virtual void ExecutePostEditAction(std::uint32_t store, std::uint32_t parameter) = 0;

    // Before anybody asks. Without a builder of descriptions they are empty.
    virtual void SetParameterDescriptionBuilder(std::unique_ptr<IParameterDescriptionBuilder> builder) = 0;
    virtual void SetBrandingManager(const CBrandingManager* branding) = 0;

    virtual void SetMaxValueAge(std::uint32_t seconds) = 0; // Older values of the online store count as old.
};
