// Sends notifications to a DTM's open user interfaces, which are called controls here.
#pragma once

#include <cstdint>
#include <string_view>

class IUIManager
{
public:
    // These functions return before the controls have handled the notification. `code` and `text` are described in
    // fdt/DtmNotification.h.
    virtual void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) = 0;
    virtual void NotifyAllControls(std::int32_t code, std::u16string_view text) = 0;

    // Returns the unique id of the control, or 0 if it is not open. `progId` is case-sensitive.
    virtual std::uint32_t FindControl(std::u16string_view progId) const = 0;
    bool IsControlOpen(std::u16string_view progId) const { return FindControl(progId) != 0; }

protected:
    ~IUIManager() = default;
};
