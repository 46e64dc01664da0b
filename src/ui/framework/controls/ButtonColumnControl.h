// The base class for controls with a column of check boxes or radio buttons. If a text does not fit, its button becomes
// wider than the default width. The label and the state icon are next to the first button.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

#include <vector>

class QAbstractButton;

class ButtonColumnControl : public CFdtControlBase
{
public:
    ButtonColumnControl(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

protected:
    void CreateColumn(const std::vector<QAbstractButton*>& boxes); // Must be called instead of CreateRow.
    void SetInputEnabled(bool enabled) override;

private:
    QWidget* m_column = nullptr;
};
