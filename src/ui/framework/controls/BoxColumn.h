// A value that is set with boxes or options, one below the other. Each is as wide as its text needs. Label and state
// icon stand beside the first one.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

#include <vector>

class QAbstractButton;

class BoxColumn : public CFdtControlBase
{
public:
    BoxColumn(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

protected:
    void CreateColumn(const std::vector<QAbstractButton*>& boxes); // In place of CreateRow.
    void SetInputEnabled(bool enabled) override;

private:
    QWidget* m_column = nullptr;
};
