#include "ui/framework/controls/FdtComboBoxControl.h"

#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/DropDownList.h"
#include "ui/framework/controls/LockedStyle.h"
#include "ui/framework/views/FdtControlFactory.h"

#include <QApplication>
#include <QKeyEvent>
#include <QStylePainter>
#include <QTimer>

#include <algorithm>
#include <utility>

static constexpr int c_maxVisibleEntries = 7;

class CFdtComboBoxControl::SearchableList final : public DropDownList
{
public:
    explicit SearchableList(const CChoiceCollection& choices)
        : DropDownList(nullptr, c_maxVisibleEntries),
          m_choices(choices)
    {
        m_searchTimer.setSingleShot(true);
        connect(&m_searchTimer, &QTimer::timeout, this, [this] { FinishSearch(); });
    }

    void ShowSelectedChoice() { setCurrentIndex(m_choices.GetSelectedIndex()); }

private:
    // Draws a disabled list like a locked text field, because grayed-out text is hard to read.
    void paintEvent(QPaintEvent* event) override
    {
        if (isEnabled()) return QComboBox::paintEvent(event);
        QStylePainter painter(this);
        QStyleOptionFrame frame;
        frame.initFrom(this);
        frame.lineWidth = 1;
        ApplyLockedStyle(frame);
        painter.drawPrimitive(QStyle::PE_PanelLineEdit, frame);
        painter.drawItemText(rect().adjusted(3, 0, -3, 0), Qt::AlignVCenter, frame.palette, true, currentText(),
                             QPalette::Text);
    }

    // Typing letters searches the list. The control sends the best match to the edit model only when the search ends,
    // not after each letter.
    void keyPressEvent(QKeyEvent* event) override
    {
        const bool isSearching = !m_searchText.isEmpty();
        const bool opensList = !isSearching && event->key() == Qt::Key_Space;
        if (IsPrintableKey(*event) && !opensList) return SearchFor(m_searchText + event->text());
        if (isSearching && event->key() == Qt::Key_Backspace) return SearchFor(m_searchText.chopped(1));
        if (isSearching && event->key() == Qt::Key_Escape) return SearchFor({});
        // Any other key ends the search, except for keys without text, such as Shift.
        if (!event->text().isEmpty()) FinishSearch();
        QComboBox::keyPressEvent(event);
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        QComboBox::focusOutEvent(event);
        FinishSearch();
    }

    void SearchFor(const QString& letters)
    {
        m_searchText = letters;
        // The search ends when the user stops typing for this long. Qt's own interval is too short for slow typists.
        m_searchTimer.start(3 * QApplication::keyboardInputInterval());
        if (letters.isEmpty()) return ShowSelectedChoice();
        const int selected = m_choices.GetSelectedIndex();
        if (SelectNextMatch(letters.size() == 1 ? selected + 1 : std::max(0, selected))) return;
        // No choice starts with these letters. Start a new search with the last letter if the earlier letters already
        // spell a complete choice, or if the user keeps pressing the same letter to step through the choices.
        const bool wasComplete = letters.chopped(1).compare(currentText(), Qt::CaseInsensitive) == 0;
        if (!wasComplete && letters.count(letters.back()) < letters.size()) return;
        m_searchText = letters.back();
        // If the new search also fails, restore the full search text, so that Backspace removes only the last letter.
        if (!SelectNextMatch(currentIndex() + 1)) m_searchText = letters;
    }
    bool SelectNextMatch(int first)
    {
        for (int i = first; i < first + count(); ++i)
            if (itemText(i % count()).startsWith(m_searchText, Qt::CaseInsensitive))
                return setCurrentIndex(i % count()), true;
        return false;
    }
    void FinishSearch()
    {
        m_searchTimer.stop();
        if (!std::exchange(m_searchText, {}).isEmpty()) Q_EMIT activated(currentIndex());
    }

    const CChoiceCollection& m_choices;
    QString m_searchText; // The letters typed so far. Empty if no search is active.
    QTimer m_searchTimer; // Ends the search when the user stops typing.
};

CFdtComboBoxControl::CFdtComboBoxControl(int controlId, IApplicationView& view, CUIController* controller,
                                         bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    if (controller) m_controlWidth = controller->GetLayoutOptions().fieldWidth;
}

void CFdtComboBoxControl::CreateControl()
{
    m_list = new SearchableList(m_choices);
    CreateRow(m_list);
    connect(m_list, &QComboBox::activated, this, [this](int index) { OnChoiceSelected(index); });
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
    m_list->ShowSelectedChoice();
    ResizeInput({std::max(m_controlWidth, m_list->sizeHint().width()), m_controlHeight});
}

void CFdtComboBoxControl::UpdateFromXml(const XmlNode& element)
{
    if (element.SelectOne(u".//ChoiceCollection"))
        if (const CChoiceCollection choices = CFdtControlFactory::ReadChoices(element); choices != m_choices)
            SetChoices(choices);
    UpdateAvailableFromXml(element);
    const auto value = element.AttributeValue(u"value");
    // If a new value arrives while the user is typing to find a choice, keep showing the best match.
    const bool isSearching = m_list->currentIndex() != m_choices.GetSelectedIndex();
    if (value)
        m_choices.SelectByTag(*value);
    else
        m_choices.SetSelectedIndex(-1);
    if (!isSearching) m_list->ShowSelectedChoice();
    UpdateSemanticErrorFromXml(element);
    UpdateTooltipFromXml(element, GetLabelWidget());
    UpdateUnitFromXml(element);
    UpdateLabelFromXml(element);
    UpdateRefreshingFromXml(element);
    UpdateEnabledFromXml(element);
    UpdateVisibleFromXml(element);
    UpdateModifiedFromXml(element);
    UpdateState();
}

void CFdtComboBoxControl::OnChoiceSelected(int index)
{
    if (!m_list->isEnabled()) return m_list->ShowSelectedChoice(); // The list was locked while it was open.
    // An unchanged choice is sent again only if the control shows an error.
    if (index == m_choices.GetSelectedIndex() && !HasSemanticError()) return;
    m_choices.SetSelectedIndex(index);
    CComboBoxSetEvent event(GetViewId(), GetControlId(), GetTag(), m_choices.GetChoice(index), index);
    SendValueEvent(event);
}
