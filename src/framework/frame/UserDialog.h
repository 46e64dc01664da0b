// Shows messages to the user in a window of the frame.
#pragma once

#include "framework/base/FdtEnumerations.h"

class IContainerServices;

class CUserDialog
{
public:
    explicit CUserDialog(IContainerServices& container) : m_container(container) {}

    void ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text); // Throws CBaseException.

    // Shows a question and returns the user's answer. Returns FdtPressedButton::None if there is no answer.
    FdtPressedButton ShowDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                                FdtMessageButtons buttons, FdtMessageButton defaultButton) noexcept;

private:
    Text RequestDialog(FdtMessageType type, std::u16string_view title, std::u16string_view text,
                       FdtMessageButtons buttons, FdtMessageButton defaultButton);

    IContainerServices& m_container;
};
