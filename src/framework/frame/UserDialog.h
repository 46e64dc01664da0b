// Asks the frame to show messages to the user.
#pragma once

#include "framework/base/FdtEnumerations.h"

class IContainerServices;

class CUserDialog
{
public:
    explicit CUserDialog(IContainerServices& frameServices) : m_frameServices(frameServices) {}

    void ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text); // Throws CBaseException.

    // Asks the user a question and returns the button that the user pressed, or FdtPressedButton::None if the frame
    // gives no valid answer.
    FdtPressedButton ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                                FdtMessageButtons buttons, FdtMessageButton defaultButton) noexcept;

private:
    Text RequestDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                       FdtMessageButtons buttons, FdtMessageButton defaultButton);

    IContainerServices& m_frameServices;
};
