/*
 * Lays out a fixed-size form with one address field, an error line and two buttons, and checks the
 * input only when the user confirms. Both the OK button and the Enter key end in accept(), which
 * closes the dialog for an address in range and otherwise leaves it open with a message. The
 * chosen address is not stored separately: GetAddress() parses the text of the field again.
 */
#include "ui/addresssetting/ChangeDTMAddressDialog.h"

#include "ui/framework/Metrics.h"
#include "ui/framework/QtText.h"
#include "ui/framework/TextProvider.h"

#include <QLineEdit>
#include <QPushButton>
#include <QRegularExpressionValidator>

#include <algorithm>

// Keeps a reference to `texts`, because accept() looks up its messages later. The provider must
// therefore outlive the dialog.
CChangeDTMAddressDialog::CChangeDTMAddressDialog(const CTextProvider& texts, int address, bool hasWideAddressRange)
    : m_texts(texts),
      m_hasWideAddressRange(hasWideAddressRange),
      m_address(new QLineEdit(this)),
      m_error(CreatePlainTextLabel(this))
{
    SetDefaultFontSize(*this);
    setWindowTitle(ToQt(texts.GetText(u"CHANGE_ADDRESS_DLG_TITLE")));
    setFixedSize(HorizontalDialogUnitsToPixels(185), VerticalDialogUnitsToPixels(73));

    QLabel* label = CreatePlainTextLabel(this);
    label->setText(ToQt(texts.GetText(u"CHANGE_ADDRESS_DESCRIPTION")));
    constexpr QRect labelPlace = DialogUnitsToPixels(16, 18, 46, 8), field = DialogUnitsToPixels(59, 17, 108, 12);
    const int fieldHeight = std::max(field.height(), label->sizeHint().height() + 6);
    label->setGeometry(labelPlace.x(), field.y(), label->sizeHint().width(), fieldHeight);
    const int left = std::max(field.x(), label->geometry().right() + 8); // A long label makes the field narrower.
    // QRect::right() is x + width - 1, so the + 1 keeps the right edge of the field in place. With
    // x 100, width 200 and `left` 120, right() is 299 and the new width is 180.
    m_address->setGeometry(left, field.y(), field.right() + 1 - left, fieldHeight);
    m_error->setGeometry(DialogUnitsToPixels(11, 33, 163, 12));
    m_error->setAlignment(Qt::AlignTop);

    // Allow only two digits. Don't use setMaxLength(2), which would shorten a current address such as 126.
    m_address->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]{0,2}"), m_address));
    m_address->setAccessibleName(label->text());
    // The validator restricts typing but not setText(), so an address such as 126 appears in full.
    // That is why accept() must still check the range.
    m_address->setText(QString::number(address));
    m_address->selectAll();
    m_address->setFocus();
    // The message stays until the text changes. The selectAll() call in accept() does not clear
    // it.
    connect(m_address, &QLineEdit::textChanged, m_error, &QLabel::clear);

    auto* ok = new QPushButton(EscapeButtonText(texts.GetText(u"BUTTON_OK")), this);
    auto* cancel = new QPushButton(EscapeButtonText(texts.GetText(u"BUTTON_CANCEL")), this);
    ok->setDefault(true);
    const int buttonWidth = std::max({100, ok->sizeHint().width(), cancel->sizeHint().width()});
    constexpr int gap = 10;
    const int buttonsLeft = (width() - 2 * buttonWidth - gap) / 2;
    ok->setGeometry(buttonsLeft, height() - 38, buttonWidth, 28);
    cancel->setGeometry(buttonsLeft + buttonWidth + gap, height() - 38, buttonWidth, 28);
    connect(ok, &QPushButton::clicked, this, [this] { accept(); });
    connect(cancel, &QPushButton::clicked, this, [this] { reject(); });
}

// toInt() returns 0 for an empty field, which looks the same as the address 0.
int CChangeDTMAddressDialog::GetAddress() const { return m_address->text().toInt(); }

void CChangeDTMAddressDialog::accept()
{
    // The address 45 passes in the wide range but not in the narrow one. An empty field is not a
    // number and gets the numeric message.
    const int lowest = m_hasWideAddressRange ? 0 : 1, highest = m_hasWideAddressRange ? 63 : 31;
    bool isNumber = false;
    const int address = m_address->text().toInt(&isNumber);
    if (isNumber && address >= lowest && address <= highest) return QDialog::accept();
    m_error->setText(ToQt(m_texts.GetText(!isNumber               ? u"CHANGE_ADDRESS_ERRORINFO_NUMERIC"
                                          : m_hasWideAddressRange ? u"CHANGE_ADDRESS_ERRORINFO_RANGE"
                                                                  : u"CHANGE_ADDRESS_ERRORINFO_RANGE_FOR_KX10")));
    m_address->selectAll();
    m_address->setFocus();
}
