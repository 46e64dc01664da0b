// Notifies the open user interfaces of a DTM about changes, without waiting for the user interfaces.
#pragma once

#include <cstdint>
#include <string_view>

class IUIManager
{
public:
    virtual void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) = 0;
    virtual void NotifyAllControls(std::int32_t code, std::u16string_view text) = 0;

    // Returns the unique id of the control that NotifyControl would notify, or 0 if no such control is open. ProgIDs
    // are case-sensitive here.
    virtual std::uint32_t FindControl(std::u16string_view progId) const = 0;
    bool IsControlOpen(std::u16string_view progId) const { return FindControl(progId) != 0; }

protected:
    ~IUIManager() = default;
};
