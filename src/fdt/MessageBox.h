// The message boxes that a frame shows: what kind, with which buttons, and what the user pressed.
#pragma once

#include <cstdint>

enum class FdtMessageType : std::int32_t
{
    Exclamation,
    Information, // The default.
    Question,
    Stop
};

enum class FdtMessageButtons : std::int32_t
{
    AbortRetryIgnore,
    Ok, // The default.
    OkCancel,
    RetryCancel,
    YesNo,
    YesNoCancel
};

// The button that a question proposes.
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

// The button that the user pressed. Counts from 1, unlike the one above.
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
