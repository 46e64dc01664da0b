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

static constexpr int c_openRows = 7;

class CFdtComboBoxControl::List final : public DropDownList
{
public:
    List() : DropDownList(nullptr, c_openRows)
    {
        m_search.setSingleShot(true);
        connect(&m_search, &QTimer::timeout, this, [this] { Q_EMIT activated(currentIndex()); });
    }

    bool IsSearched() const { return m_search.isActive(); }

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

    // Qt would pick an entry with each letter. The user means the one that he has found with the last.
    void keyPressEvent(QKeyEvent* event) override
    {
        const bool isLetter = IsCharacter(*event) && (IsSearched() || event->key() != Qt::Key_Space); // Opens the list.
        if (isLetter) return Search(event->text());
        if (IsSearched() && event->key() == Qt::Key_Backspace) return Search({});
        if (IsSearched() && event->key() == Qt::Key_Escape) return m_search.stop(), setCurrentIndex(m_before);
        if (!event->text().isEmpty()) EndSearch(); // Shift belongs to the next letter.
        QComboBox::keyPressEvent(event);
    }
    // Without a letter the last one is taken back.
    void Search(const QString& letter)
    {
        if (!IsSearched()) BeginSearch();
        if (letter.isEmpty())
            m_letters.chop(1);
        else
            m_letters += letter;
        if (!Find() && m_letters.count(letter) == m_letters.size()) { // Again and again it leads from one to the next.
            BeginSearch();
            m_letters = letter;
            Find();
        }
        m_search.start(3 * QApplication::keyboardInputInterval()); // For those, too, who look for each key.
    }
    void BeginSearch()
    {
        m_letters.clear();
        m_before = currentIndex();
    }
    bool Find()
    {
        if (m_letters.isEmpty()) return setCurrentIndex(m_before), true;
        const int first = std::max(0, m_letters.size() == 1 ? m_before + 1 : m_before);
        for (int i = first; i < first + count(); ++i)
            if (itemText(i % count()).startsWith(m_letters, Qt::CaseInsensitive))
                return setCurrentIndex(i % count()), true;
        return false;
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        QComboBox::focusOutEvent(event);
        EndSearch();
    }
    void EndSearch()
    {
        if (!IsSearched()) return;
        m_search.stop();
        Q_EMIT activated(currentIndex());
    }

    QTimer m_search; // Runs while the user looks for an entry by its letters:
    QString m_letters;
    int m_before = -1; // The entry that was there.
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
    for (int i = 0; i < m_choices.GetCount(); ++i)
        m_list->AddEntry(ToQt(m_choices.GetChoice(i).GetCaption()));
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
    const bool hasFound = m_list->IsSearched() && m_list->currentIndex() != m_choices.GetSelectedIndex();
    if (value)
        m_choices.SelectByTag(*value);
    else
        m_choices.SetSelectedIndex(-1);
    if (!hasFound) m_list->setCurrentIndex(m_choices.GetSelectedIndex());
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
    if (!m_list->isEnabled()) return m_list->setCurrentIndex(m_choices.GetSelectedIndex()); // Locked meanwhile.
    if (index == m_choices.GetSelectedIndex() && !HasSemanticError()) return;
    m_choices.SetSelectedIndex(index);
    CComboBoxSetEvent event(GetViewId(), GetControlId(), GetTag(), m_choices.GetChoice(index), index);
    FireSetEvent(event);
}
