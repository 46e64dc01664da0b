// What a DTM tells its frame. No failure comes back.
#pragma once

#include <cstdint>
#include <string_view>

class IDTMNotification
{
public:
    virtual void SignalParameterChanged() = 0;
    virtual bool SignalSaveRequest() = 0; // Whether the frame accepted.

    // `show` is off in the last report: the frame may put its display away.
    virtual void SignalProgress(std::u16string_view title, std::int16_t percent, bool show) = 0;

protected:
    ~IDTMNotification() = default;
};
