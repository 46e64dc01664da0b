// Shows a message to the user, in a window of the frame.
#pragma once

#include "framework/base/FdtEnumerations.h"

class IContainerServices;

class CUserDialog
{
public:
    explicit CUserDialog(IContainerServices& container) : m_container(container) {}

    void ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text); // Throws CBaseException.

    // A question. Without an answer no button was pressed.
    FdtPressedButton ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                                FdtMessageButtons buttons, FdtMessageButton proposed) noexcept;

private:
    Text Ask(FdtMessageType type, std::u16string_view title, std::u16string_view text, FdtMessageButtons buttons,
             FdtMessageButton proposed);

    IContainerServices& m_container;
};
