#include "ui/framework/controls/FdtTextControl.h"

#include "common/Conversions.h"
#include "ui/framework/QtText.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/AutoFlag.h"

#include <QKeyEvent>
#include <QLineEdit>

class CFdtTextControl::Edit final : public QLineEdit
{
public:
    explicit Edit(CFdtTextControl& owner) : QLineEdit(&owner), m_owner(owner) {}

private:
    void keyPressEvent(QKeyEvent* event) override
    {
        const QString typed = event->text();
        if (typed.size() != 1 || !typed[0].isPrint()) return QLineEdit::keyPressEvent(event);
        const char16_t character = m_owner.OnChar(typed[0].unicode());
        if (character == 0) return;
        QKeyEvent taken(event->type(), event->key(), event->modifiers(), QString(QChar(character)));
        QLineEdit::keyPressEvent(&taken);
    }

    CFdtTextControl& m_owner;
};

CFdtTextControl::CFdtTextControl(int controlId, IApplicationView& view, CUIController* controller,
                                 bool hasStateToolTips)
    : CFdtControlBase(controlId, view, controller, hasStateToolTips)
{
    if (!controller) return;
    m_controlWidth = controller->GetRevision().fieldWidth;
    m_unitWidth = controller->GetRevision().textUnitWidth;
}

void CFdtTextControl::CreateControl()
{
    m_edit = new Edit(*this);
    CreateRow(m_edit);
    connect(m_edit, &QLineEdit::textChanged, this, [this] {
        if (!m_areEventsBlocked) UpdateState();
    });
    connect(m_edit, &QLineEdit::editingFinished, this,
            [this] { CommitValue(); }); // Enter, or the focus goes elsewhere.
}

// What cannot be changed looks like the page below it.
void CFdtTextControl::SetInputEnabled(bool enabled)
{
    m_edit->setReadOnly(!enabled);
    QPalette colours;
    if (!enabled) colours.setColor(QPalette::Base, colours.color(QPalette::Window));
    m_edit->setPalette(colours);
}

void CFdtTextControl::SetValidator(std::unique_ptr<IValidator> validator) { m_validator = std::move(validator); }

void CFdtTextControl::SetMaxLength(int length)
{
    if (length < 0) return;
    m_maxLength = length;
    m_edit->setMaxLength(length);
}

void CFdtTextControl::UpdateFromXml(const XmlNode& element)
try {
    const CAutoFlag blocked(m_areEventsBlocked);
    SetRefreshing(false);
    UpdateAvailableFromXml(element);
    if (const auto value = element.AttributeValue(u"value")) m_edit->setText(ToQt(*value)); // It counts as unchanged.
    UpdateSemanticErrorFromXml(element);
    UpdateUnitFromXml(element);
    UpdateLabelFromXml(element);
    UpdateTooltipFromXml(element, GetLabelPart());
    UpdateRefreshingFromXml(element);
    UpdateEnabledFromXml(element);
    UpdateModifiedFromXml(element);
    if (const auto length = element.AttributeValue(u"stringLength")) SetMaxLength(CConversions::to_long(*length));
    UpdateVisibleFromXml(element);
    UpdateState();
} catch (...) { // What came before the error stays.
}

bool CFdtTextControl::Validate()
{
    if (!m_validator) return true;
    const bool isValid = m_validator->Validate(Variant(FromQt(m_edit->text())));
    m_validationError = isValid ? Text() : m_validator->GetErrorMessage();
    return isValid;
}

void CFdtTextControl::CommitValue()
{
    if (m_areEventsBlocked || !GetUIController() || !m_edit->isModified()) return;
    m_edit->setModified(false);
    CTextDataSetEvent event(GetViewId(), GetControlId(), GetTag(), FromQt(m_edit->text()), Validate());
    FireSetEvent(event);
}
