// Asks the frame application to show messages to the user.
#pragma once

#include "framework/base/FdtEnumerations.h"

class IContainerServices;

class CUserDialog
{
public:
    explicit CUserDialog(IContainerServices& frameServices) : m_frameServices(frameServices) {}

    void ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text); // Throws CBaseException.

    // Returns the button that the user pressed, or None if the frame application does not return a valid button.
    FdtPressedButton ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                                FdtMessageButtons buttons, FdtMessageButton defaultButton) noexcept;

private:
    Text RequestDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                       FdtMessageButtons buttons, FdtMessageButton defaultButton);

    IContainerServices& m_frameServices;
};
