// Tells the open user interfaces of a DTM what has changed. No call waits for a user interface.
#pragma once

#include <cstdint>
#include <string_view>

class IUIManager
{
public:
    virtual void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) = 0;
    virtual void NotifyAllControls(std::int32_t code, std::u16string_view text) = 0;

    // The one that NotifyControl notifies, by a number that no other one gets. 0: none is open. Case matters.
    virtual std::uint32_t FindControl(std::u16string_view progId) const = 0;
    bool IsControlOpen(std::u16string_view progId) const { return FindControl(progId) != 0; }

protected:
    ~IUIManager() = default;
};
