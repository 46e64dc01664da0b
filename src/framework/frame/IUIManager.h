// Notifies the open user interfaces of a DTM about changes. Open user interfaces are also called controls.
#pragma once

#include <cstdint>
#include <string_view>

class IUIManager
{
public:
    // These functions queue a notification and do not wait until it has been delivered. `code` is one of the values in
    // fdt/DtmNotification.h, which also describes the content of `text`.
    virtual void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) = 0;
    virtual void NotifyAllControls(std::int32_t code, std::u16string_view text) = 0;

    // Returns the unique id of the open control with this ProgID, or 0 if there is none. ProgIDs are case-sensitive
    // here.
    virtual std::uint32_t FindControl(std::u16string_view progId) const = 0;
    bool IsControlOpen(std::u16string_view progId) const { return FindControl(progId) != 0; }

protected:
    ~IUIManager() = default;
};
