#include "ui/framework/controls/FdtComboBoxControl.h"

#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/DropDownList.h"
#include "ui/framework/controls/LockedLook.h"
#include "ui/framework/views/FdtControlFactory.h"

#include <QApplication>
#include <QKeyEvent>
#include <QStylePainter>
#include <QTimer>

#include <algorithm>
#include <utility>

static constexpr int c_openRows = 7;

class CFdtComboBoxControl::List final : public DropDownList
{
public:
    explicit List(const CChoiceCollection& choices) : DropDownList(nullptr, c_openRows), m_choices(choices)
    {
        m_pause.setSingleShot(true);
        connect(&m_pause, &QTimer::timeout, this, [this] { EndSearch(); });
    }

    void ShowSelected() { setCurrentIndex(m_choices.GetSelectedIndex()); }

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

    // Qt would enter what each letter leads to. Here it is only shown, until the user has finished: with another key,
    // elsewhere, or after a pause. Who takes his letters back is where he was.
    void keyPressEvent(QKeyEvent* event) override
    {
        const bool isSearched = !m_letters.isEmpty();
        const bool opensList = !isSearched && event->key() == Qt::Key_Space;
        if (IsCharacter(*event) && !opensList) return Search(m_letters + event->text());
        if (isSearched && event->key() == Qt::Key_Backspace) return Search(m_letters.chopped(1));
        if (isSearched && event->key() == Qt::Key_Escape) return Search({});
        if (!event->text().isEmpty()) EndSearch(); // Shift belongs to the next letter.
        QComboBox::keyPressEvent(event);
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        QComboBox::focusOutEvent(event);
        EndSearch();
    }

    void Search(const QString& letters)
    {
        m_letters = letters;
        m_pause.start(3 * QApplication::keyboardInputInterval()); // For those, too, who look for each key.
        if (letters.isEmpty()) return ShowSelected();
        const int selected = m_choices.GetSelectedIndex(); // -1: none.
        if (Find(letters.size() == 1 ? selected + 1 : std::max(0, selected))) return;
        // Behind a whole entry he begins another one, and the same letter again and again leads from one to the next.
        const bool isWhole = letters.chopped(1).compare(currentText(), Qt::CaseInsensitive) == 0;
        if (!isWhole && letters.count(letters.back()) < letters.size()) return;
        m_letters = letters.back();
        if (!Find(currentIndex() + 1)) m_letters = letters; // A wrong key.
    }
    bool Find(int first)
    {
        for (int i = first; i < first + count(); ++i)
            if (itemText(i % count()).startsWith(m_letters, Qt::CaseInsensitive))
                return setCurrentIndex(i % count()), true;
        return false;
    }
    void EndSearch()
    {
        m_pause.stop();
        if (!std::exchange(m_letters, {}).isEmpty()) Q_EMIT activated(currentIndex());
    }

    const CChoiceCollection& m_choices;
    QString m_letters; // By which the user is looking for an entry.
    QTimer m_pause;    // Since the last one.
};

CFdtComboBoxControl::CFdtComboBoxControl(int controlId, IApplicationView& view, CUIController* controller,
                                         bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    if (controller) m_controlWidth = controller->GetRevision().fieldWidth;
}

void CFdtComboBoxControl::CreateControl()
{
    m_list = new List(m_choices);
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
    for (int i = 0; i < m_choices.GetCount(); ++i)
        m_list->AddEntry(ToQt(m_choices.GetChoice(i).GetCaption()));
    m_list->ShowSelected();
    ResizeInput({std::max(m_controlWidth, m_list->sizeHint().width()), m_controlHeight});
}

void CFdtComboBoxControl::UpdateFromXml(const XmlNode& element)
{
    if (element.SelectOne(u".//ChoiceCollection"))
        if (const CChoiceCollection choices = CFdtControlFactory::ReadChoices(element); choices != m_choices)
            SetChoices(choices);
    UpdateAvailableFromXml(element);
    const auto value = element.AttributeValue(u"value");
    const bool isSearched = m_list->currentIndex() != m_choices.GetSelectedIndex(); // Then the user goes on.
    if (value)
        m_choices.SelectByTag(*value);
    else
        m_choices.SetSelectedIndex(-1);
    if (!isSearched) m_list->ShowSelected();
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
    if (!m_list->isEnabled()) return m_list->ShowSelected(); // Locked meanwhile.
    if (index == m_choices.GetSelectedIndex() && !HasSemanticError()) return;
    m_choices.SetSelectedIndex(index);
    CComboBoxSetEvent event(GetViewId(), GetControlId(), GetTag(), m_choices.GetChoice(index), index);
    FireSetEvent(event);
}
