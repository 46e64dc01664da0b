// The types, the buttons and the results of the message boxes that a frame shows.
#pragma once

#include <cstdint>

enum class FdtMessageType : std::int32_t
{
    Exclamation,
    Information, // Also used for unknown values.
    Question,
    Stop
};

enum class FdtMessageButtons : std::int32_t
{
    AbortRetryIgnore,
    Ok, // Also used for unknown values.
    OkCancel,
    RetryCancel,
    YesNo,
    YesNoCancel
};

// The default button of a message box.
enum class FdtMessageButton : std::int32_t
{
    Abort,
    Retry,
    Ignore,
    Ok,
    Cancel,
    Yes,
    No
};

// The button that the user has pressed. Do not cast between this type and FdtMessageButton, because the values differ
// by one.
enum class FdtPressedButton : std::int32_t
{
    None,
    Abort,
    Retry,
    Ignore,
    Ok,
    Cancel,
    Yes,
    No
};
