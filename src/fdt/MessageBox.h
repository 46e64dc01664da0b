// The types, buttons and results of the message boxes that the frame application shows for a DTM.
#pragma once

#include <cstdint>

enum class FdtMessageType : std::int32_t
{
    Exclamation,
    Information, // Also used if the caller passes an invalid value.
    Question,
    Stop
};

enum class FdtMessageButtons : std::int32_t
{
    AbortRetryIgnore,
    Ok, // Also used if the caller passes an invalid value.
    OkCancel,
    RetryCancel,
    YesNo,
    YesNoCancel
};

// Selects the default button of a message box.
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

// The button that the user pressed. Do not cast it to FdtMessageButton, because the values differ.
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
