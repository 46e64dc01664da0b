// Tells the open user interfaces of a DTM what has changed. No call waits for a user interface.
#pragma once

#include <cstdint>
#include <string_view>

class IUIManager
{
public:
    virtual void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) = 0;
    virtual void NotifyAllControls(std::int32_t code, std::u16string_view text) = 0;
    virtual bool IsControlOpen(std::u16string_view progId) const = 0; // In this very case.

protected:
    ~IUIManager() = default;
};
