// Base class for controls that show several check boxes or radio buttons in a column.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

#include <vector>

class QAbstractButton;

class ButtonColumnControl : public CFdtControlBase
{
public:
    ButtonColumnControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

protected:
    // Takes ownership of the buttons.
    void CreateButtonColumn(const std::vector<QAbstractButton*>& buttons);
    void SetInputEnabled(bool enabled) override;

private:
    QWidget* m_buttonColumn = nullptr;
};
