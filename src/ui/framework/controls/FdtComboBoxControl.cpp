#include "ui/framework/controls/FdtComboBoxControl.h"

#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/ListStyle.h"
#include "ui/framework/controls/LockedLook.h"
#include "ui/framework/views/FdtControlFactory.h"

#include <QApplication>
#include <QComboBox>
#include <QProxyStyle>
#include <QStylePainter>
#include <QWheelEvent>

#include <algorithm>

static constexpr int c_openRows = 7;

class CFdtComboBoxControl::List final : public QComboBox
{
public:
    List()
    {
        setStyle(new ListStyle(*this));
        setMaxVisibleItems(c_openRows);
    }

private:
    // One that is locked looks like a field that is.
    void paintEvent(QPaintEvent* event) override
    {
        if (isEnabled()) return QComboBox::paintEvent(event);
        QStylePainter painter(this);
        QStyleOptionFrame frame;
        frame.initFrom(this);
        frame.lineWidth = 1;
        ShowLocked(frame);
        painter.drawPrimitive(QStyle::PE_PanelLineEdit, frame);
        painter.drawItemText(rect().adjusted(3, 0, -3, 0), Qt::AlignVCenter, frame.palette, true, currentText(),
                             QPalette::Text);
    }
    void wheelEvent(QWheelEvent* event) override { event->ignore(); } // The page scrolls, and the value stays.
};

CFdtComboBoxControl::CFdtComboBoxControl(int controlId, IApplicationView& view, CUIController* controller,
                                         bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    if (controller) m_controlWidth = controller->GetRevision().fieldWidth;
}

void CFdtComboBoxControl::CreateControl()
{
    m_list = new List;
    CreateRow(m_list);
    connect(m_list, &QComboBox::activated, this, [this](int index) { OnPicked(index); });
}

void CFdtComboBoxControl::SetInputEnabled(bool enabled) { m_list->setEnabled(enabled); }

void CFdtComboBoxControl::SetChoices(const CChoiceCollection& choices)
{
    m_choices = choices;
    FillList();
}

void CFdtComboBoxControl::FillList()
{
    m_list->clear();
    for (int i = 0; i < m_choices.GetCount(); ++i) {
        m_list->addItem(ToQt(m_choices.GetChoice(i).GetCaption()));
        m_list->setItemData(i, QSize(0, m_controlHeight), Qt::SizeHintRole); // As high as the closed list.
    }
    m_list->setCurrentIndex(m_choices.GetSelectedIndex());
    ResizeInput({std::max(m_controlWidth, m_list->sizeHint().width()), m_controlHeight});
}

void CFdtComboBoxControl::UpdateFromXml(const XmlNode& element)
{
    if (element.SelectOne(u".//ChoiceCollection"))
        if (const CChoiceCollection choices = CFdtControlFactory::ReadChoices(element); choices != m_choices)
            SetChoices(choices);
    UpdateAvailableFromXml(element);
    const auto value = element.AttributeValue(u"value");
    if (value)
        m_choices.SelectByTag(*value);
    else
        m_choices.SetSelectedIndex(-1);
    m_list->setCurrentIndex(m_choices.GetSelectedIndex());
    UpdateSemanticErrorFromXml(element);
    UpdateTooltipFromXml(element, GetLabelPart());
    UpdateUnitFromXml(element);
    UpdateLabelFromXml(element);
    UpdateRefreshingFromXml(element);
    UpdateEnabledFromXml(element);
    UpdateVisibleFromXml(element);
    UpdateModifiedFromXml(element);
    UpdateState();
}

// Qt also tells when the same entry is picked again. That counts if it was refused: the user tries once more.
void CFdtComboBoxControl::OnPicked(int index)
{
    if (index == m_choices.GetSelectedIndex() && !HasSemanticError()) return;
    m_choices.SetSelectedIndex(index);
    CComboBoxSetEvent event(GetViewId(), GetControlId(), GetTag(), m_choices.GetChoice(index), index);
    FireSetEvent(event);
}
