/*
 * Builds a white header strip from plain labels that it positions itself, without a Qt layout.
 * Every change of a picture goes through ShowPicture(), which scales it, resizes its label and
 * calls LayOut(). The text lines then get the width that the two pictures leave, as they do after
 * a resize.
 */
#include "ui/framework/IdentificationArea.h"

#include "ui/framework/Pictures.h"
#include "ui/framework/QtText.h"

#include <QLabel>

CIdentificationArea::CIdentificationArea()
{
    // The background stays white even in a dark theme, because the pictures are designed for a white background.
    QPalette colors = palette();
    colors.setColor(QPalette::Window, Qt::white);
    colors.setColor(QPalette::WindowText, Qt::black);
    setPalette(colors);
    setAutoFillBackground(true);
    for (QLabel*& line : m_textLines)
        line = CreatePlainTextLabel(this);
    m_deviceImage = CreatePlainTextLabel(this);
    m_companyLogo = CreatePlainTextLabel(this);
    // A new child widget has a default size that is not empty, and LayOut() would reserve room for
    // it although no picture is set.
    m_deviceImage->resize(0, 0);
    m_companyLogo->resize(0, 0);
}

void CIdentificationArea::SetDtmName(std::u16string_view text) { m_textLines[0]->setText(ToQt(text)); }
void CIdentificationArea::SetManufacturer(std::u16string_view text) { m_textLines[1]->setText(ToQt(text)); }
void CIdentificationArea::SetInfoText(std::u16string_view text) { m_textLines[2]->setText(ToQt(text)); }

void CIdentificationArea::SetDeviceImage(const QPixmap& picture)
{
    if (!picture.isNull()) ShowPicture(*m_deviceImage, picture);
}
void CIdentificationArea::SetCompanyLogo(const QPixmap& picture)
{
    if (!picture.isNull()) ShowPicture(*m_companyLogo, picture);
}
void CIdentificationArea::SetDeviceImageFromFile(std::u16string_view path)
{
    ShowPicture(*m_deviceImage, QPixmap(ToQtPath(path)));
}
void CIdentificationArea::SetCompanyLogoFromFile(std::u16string_view path)
{
    ShowPicture(*m_companyLogo, QPixmap(ToQtPath(path)));
}

void CIdentificationArea::ShowPicture(QLabel& label, const QPixmap& picture)
{
    // The 20 pixels are the margins of 10 above and below the picture.
    const QPixmap shown = ScaledDownToHeight(picture, GetHeight() - 20, devicePixelRatio());
    label.setPixmap(shown);
    label.resize(shown.deviceIndependentSize().toSize());
    LayOut();
}

void CIdentificationArea::LayOut()
{
    m_companyLogo->move(width() - 10 - m_companyLogo->width(), 10);
    m_deviceImage->move(10, 10);
    // With a width of 600, a device image of 60 and a logo of 80, the text starts at 80 and is 420
    // wide. It ends at 500, 10 pixels before the logo.
    const int left = m_deviceImage->width() + 20, line = VerticalDialogUnitsToPixels(8);
    for (int i = 0; i < 3; ++i)
        m_textLines[i]->setGeometry(left, 10 + i * (line + 4),
                                    width() - 40 - m_companyLogo->width() - m_deviceImage->width(), line + 2);
}
