/*
 * Lays out a row of label, state icon, input widget and optional unit, and tracks the state behind
 * it. The UpdateXxxFromXml() helpers each read one attribute, mostly into a field. UpdateState()
 * then turns these fields into an icon and tooltip, while UpdateEditState() locks or unlocks the
 * input. In the other direction, SendValueEvent() passes a user's change to the controller and
 * shows any error that comes back. Derived controls call UpdateState() last, after the helpers
 * have set the fields it reads.
 */
#include "ui/framework/controls/FdtControlBase.h"

#include "common/Conversions.h"
#include "ui/framework/QtText.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/IApplicationView.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QtMath>

#include <algorithm>
#include <chrono>

using namespace std::chrono_literals;

static constexpr int c_iconSize = 16;
static constexpr int c_labelMargin = 4; // The space between the label and the state icon.
static constexpr int c_labelLineHeight = 16;

CFdtControlBase::CFdtControlBase(int controlId, IApplicationView& view, CUIController* controller,
                                 bool hasStateToolTips)
    : QWidget(view.GetWindow()),
      m_labelWidth(view.GetLabelWidth()),
      m_view(view),
      m_controller(controller),
      m_controlId(controlId),
      m_hasStateToolTips(hasStateToolTips)
{
    m_keepLockedTimer.setSingleShot(true);
    connect(&m_keepLockedTimer, &QTimer::timeout, this, [this] {
        // UpdateEditState() has to run first, because the input can take the focus only once it is
        // enabled.
        UpdateEditState();
        // While the input widget was disabled, Qt may have moved the focus here, so move the focus back.
        if (hasFocus() && m_input && m_input->isEnabled()) m_input->setFocus();
    });
}

int CFdtControlBase::MeasureLabelWidth(const QWidget& view, std::u16string_view label)
{
    // Rounds up so that a fraction of a pixel does not force a line break: 80.2 becomes 81, plus
    // the margin 85.
    return qCeil(QFontMetricsF(view.font()).horizontalAdvance(ToQt(label))) + c_labelMargin;
}

void CFdtControlBase::SetLabelLines(int lineCount)
{
    m_labelLines = lineCount;
    // This is a minimum height, 48 for three lines. UpdateRowGeometry() makes the label taller if
    // the wrapped text needs more.
    if (lineCount > 1) m_labelHeight = lineCount * c_labelLineHeight;
}

// Reads the widths, heights and gaps, so a derived class must set them before this call.
void CFdtControlBase::CreateRow(QWidget* input)
{
    m_label = CreatePlainTextLabel(this);
    m_label->setWordWrap(true);
    m_label->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    m_stateIcon = CreatePlainTextLabel(this);
    const int iconLeft = m_labelWidth + m_gapBeforeIcon;
    m_stateIcon->setGeometry(iconLeft, 0, c_iconSize, c_iconSize);
    m_input = input;
    // The control now owns the input widget and deletes it with its other children.
    m_input->setParent(this);
    // Without a buddy, screen readers on Linux do not read out the label of a drop-down list.
    m_label->setBuddy(m_input);
    m_input->setGeometry(iconLeft + c_iconSize + m_gapBeforeInput, 0, m_controlWidth, m_controlHeight);
    // If the unit width is 0, there is no unit label and SetUnit() does nothing.
    if (m_unitWidth > 0) m_unitLabel = CreatePlainTextLabel(this);
    UpdateRowGeometry();
    SetStateIcon(34, {});
}

void CFdtControlBase::UpdateRowGeometry()
{
    // Align the first line of the label with the text in the input widget. If the label has too many lines to fit that
    // way, start its text higher up.
    m_label->setContentsMargins(0, 0, c_labelMargin, 0);
    // Measured while the top margin is 0. Otherwise, the margin from an earlier call would count
    // as part of the text height.
    const int needed = m_label->heightForWidth(m_labelWidth);
    m_label->setGeometry(0, 0, m_labelWidth, std::max(m_labelHeight, needed));
    // With a label height of 32, a control height of 24 and a font height of 16, text that needs
    // 16 gets a top margin of min(16, 4) = 4. Text that needs all 32 gets 0.
    const int top = std::min(m_label->height() - needed, (m_controlHeight - fontMetrics().height()) / 2);
    m_label->setContentsMargins(0, std::max(0, top), c_labelMargin, 0);
    QRect row = m_label->geometry() | m_stateIcon->geometry() | m_input->geometry();
    if (m_unitLabel) {
        // The row starts at x = 0, so its width is also the right edge of what has been placed so
        // far. A unit text wider than m_unitWidth widens the row instead of being cut off.
        m_unitLabel->setGeometry(row.width() + m_gapBeforeUnit, 0,
                                 std::max(m_unitWidth, m_unitLabel->sizeHint().width()), m_unitHeight);
        row |= m_unitLabel->geometry();
    }
    resize(row.size());
}

void CFdtControlBase::ResizeInput(QSize size)
{
    m_input->resize(size);
    UpdateRowGeometry();
}

void CFdtControlBase::SetLabel(std::u16string_view text)
{
    if (!m_label) return;
    // A QLabel with a buddy shows "&&" as "&", but hides a single "&".
    m_label->setText(ToQt(text).replace('&', "&&"));
    UpdateAccessibleName();
    UpdateRowGeometry();
}
void CFdtControlBase::SetUnit(std::u16string_view text)
{
    if (!m_unitLabel) return;
    m_unitLabel->setText(ToQt(text));
    UpdateAccessibleName();
    UpdateRowGeometry();
}

void CFdtControlBase::UpdateAccessibleName()
{
    // Undoes the doubling of "&" in SetLabel(). Trimming removes the space that is left over if
    // there is no unit.
    const QString name =
        (m_label->text().replace("&&", "&") + " " + (m_unitLabel ? m_unitLabel->text() : QString())).trimmed();
    m_input->setAccessibleName(name);
    // An IP address control has four text fields, and screen readers need a name for each field.
    for (QLineEdit* part : m_input->findChildren<QLineEdit*>())
        part->setAccessibleName(name);
}

// A permanent lock overrides later XML updates, because UpdateEditState() then leaves the input
// alone. Passing false applies IsEditable() again at once.
void CFdtControlBase::SetEditStateFixed(bool lockPermanently)
{
    m_isPermanentlyLocked = lockPermanently;
    SetInputEnabled(!lockPermanently && IsEditable());
}

bool CFdtControlBase::IsEditable() const { return m_isEnabled && m_controller && m_controller->IsEditable(); }

bool CFdtControlBase::ContainsFocusWidget() const
{
    // The window remembers its focus widget while it is inactive, so switching to another window
    // does not count as leaving the control.
    const QWidget* const focus = window()->focusWidget();
    return focus == this || isAncestorOf(focus);
}

bool CFdtControlBase::IsPrintableKey(const QKeyEvent& event)
{
    // Shift is not in this list, so capital letters count as printable. Enter and Tab produce text
    // too, but fail isPrint().
    const auto shortcuts = Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier;
    return !event.text().isEmpty() && event.text()[0].isPrint() && !(event.modifiers() & shortcuts);
}

// Keeps a locked field locked until the user stops typing. If the field were unlocked in the middle of a word, it would
// receive only the rest of the word.
void CFdtControlBase::keyPressEvent(QKeyEvent* event)
{
    // Each further printable key restarts the second. Checking the timer as well keeps the lock in
    // place if the control becomes editable while the user is still typing.
    if (IsPrintableKey(*event) && (!IsEditable() || m_keepLockedTimer.isActive())) m_keepLockedTimer.start(1s);
    QWidget::keyPressEvent(event);
}

void CFdtControlBase::UpdateEditState()
{
    if (!m_isPermanentlyLocked) SetInputEnabled(IsEditable() && !m_keepLockedTimer.isActive());
}

void CFdtControlBase::UpdateAvailableFromXml(const XmlNode& element)
{
    // Only the text "0" means not available. A missing attribute counts as available.
    m_isValueAvailable = element.AttributeValue(u"available") != Text(u"0");
}

void CFdtControlBase::UpdateSemanticErrorFromXml(const XmlNode& element, std::u16string_view attributeName)
{
    // A missing attribute clears an earlier error, but an empty one still sets an error, without
    // text.
    if (const auto error = element.AttributeValue(attributeName))
        SetSemanticError(*error);
    else
        ClearSemanticError();
}

void CFdtControlBase::UpdateTooltipFromXml(const XmlNode& element, QWidget* child)
{
    const auto text = element.AttributeValue(u"tooltip");
    // A missing attribute keeps the current tooltip, whereas an empty one removes it.
    if (!child || !text) return;
    if (text->empty())
        m_view.RemoveToolTip(*child);
    else
        m_view.AddToolTip(*child, *text);
}

void CFdtControlBase::UpdateUnitFromXml(const XmlNode& element)
{
    if (const auto text = element.AttributeValue(u"unit")) SetUnit(*text);
}
void CFdtControlBase::UpdateLabelFromXml(const XmlNode& element)
{
    if (const auto text = element.AttributeValue(u"label")) SetLabel(*text);
}
void CFdtControlBase::UpdateRefreshingFromXml(const XmlNode& element)
{
    // A missing attribute resets this flag, unlike the label and unit, which keep their last text.
    m_isReadPeriodically = element.AttributeValue(u"refreshing") == Text(u"1");
}
void CFdtControlBase::UpdateModifiedFromXml(const XmlNode& element)
{
    m_isModified = element.AttributeValue(u"modified") == Text(u"1");
}
void CFdtControlBase::UpdateEnabledFromXml(const XmlNode& element)
{
    // A missing attribute means enabled.
    m_isEnabled = CConversions::to_bool(element.AttributeValue(u"enabled").value_or(u"1"));
    UpdateEditState();
}
void CFdtControlBase::UpdateVisibleFromXml(const XmlNode& element)
{
    setVisible(CConversions::to_bool(element.AttributeValue(u"visible").value_or(u"1")));
}

void CFdtControlBase::SetSemanticError(std::u16string_view errorText)
{
    m_hasSemanticError = true;
    m_semanticErrorText = errorText;
}
void CFdtControlBase::ClearSemanticError()
{
    m_hasSemanticError = false;
    m_semanticErrorText.clear();
}

Text CFdtControlBase::GetStateToolTip(int state) const
{
    const CTextProvider* texts = m_controller ? m_controller->GetTextResource() : nullptr;
    // States without a text of their own get -1 and so an empty tooltip.
    const int id = state == Modified ? 30 : state == ReadPeriodically ? 29 : state == NotAvailable ? 28 : -1;
    return texts && id >= 0 ? texts->GetTextById(id) : Text();
}

void CFdtControlBase::UpdateState()
{
    // Indexed by the state value, so the order must match the state constants, and a new state
    // needs an entry here.
    static constexpr int c_icons[] = {34, 31, 30, 16, 29};
    Text toolTip;
    int state = Normal;
    // The first match wins. A modified value that fails validation shows the error, and an
    // unavailable value is not validated at all.
    if (!m_isValueAvailable) {
        state = NotAvailable;
    } else if (m_isReadPeriodically) {
        state = ReadPeriodically;
    } else if (!Validate()) {
        state = SemanticError;
        toolTip = GetValidationMessage();
    } else if (m_hasSemanticError) {
        state = SemanticError;
        toolTip = m_semanticErrorText;
    } else if (IsModified()) {
        state = Modified;
    }
    // An error keeps its own message. Any other state gets its standard text, or no tooltip if
    // m_hasStateToolTips is false.
    if (m_hasStateToolTips && state != SemanticError) toolTip = GetStateToolTip(state);
    SetStateIcon(c_icons[state], toolTip);
    // The icon and tooltip are refreshed every time, because the error text can change within the
    // same state. The view is told only when the state itself changes.
    if (std::exchange(m_state, state) != state) m_view.UpdateViewState();
}

void CFdtControlBase::SetStateIcon(int iconId, std::u16string_view toolTip)
{
    if (!m_stateIcon) return;
    m_stateIcon->setPixmap(CSharedIcons::GetIcon(iconId).pixmap(QSize(c_iconSize, c_iconSize), devicePixelRatio()));
    if (toolTip.empty())
        m_view.RemoveToolTip(*m_stateIcon);
    else
        m_view.AddToolTip(*m_stateIcon, toolTip);
}

void CFdtControlBase::SendValueEvent(CUIEventBase& event)
{
    // Without a controller nothing is sent, but the icon still reflects the validity of the new
    // value.
    if (!m_controller) return UpdateState();
    // FireEvent() may close the user interface. The guard keeps this control alive until SendValueEvent() returns.
    const CUIController::DeletionGuard guard(*m_controller);
    m_controller->FireEvent(event);
    // The handlers report a failure in the event object itself, so it is checked after FireEvent()
    // returns.
    if (event.HasError()) {
        SetSemanticError(event.GetErrorText());
        m_isValueAvailable = true; // Otherwise, UpdateState() would show "not available" instead of the error.
    }
    UpdateState();
}

int CFdtControlBase::GetTextHeight(std::u16string_view text) const
{
    // Line breaks in the text count, so the result covers all its lines.
    return fontMetrics().size(0, ToQt(text)).height();
}
int CFdtControlBase::GetTextWidth(std::u16string_view text) const
{
    return fontMetrics().horizontalAdvance(ToQt(text));
}
