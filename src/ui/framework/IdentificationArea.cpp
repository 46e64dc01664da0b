#include "ui/framework/IdentificationArea.h"

#include "ui/framework/QtText.h"

#include <QLabel>

CIdentificationArea::CIdentificationArea()
{
    QPalette colours = palette();
    colours.setColor(QPalette::Window, Qt::white);
    colours.setColor(QPalette::WindowText, Qt::black);
    setPalette(colours);
    setAutoFillBackground(true);
    for (QLabel*& line : m_lines)
        line = MakeLabel(this);
    m_deviceImage = MakeLabel(this);
    m_companyLogo = MakeLabel(this);
    m_deviceImage->resize(0, 0);
    m_companyLogo->resize(0, 0);
}

void CIdentificationArea::SetDtmName(std::u16string_view text) { m_lines[0]->setText(ToQt(text)); }
void CIdentificationArea::SetManufacturer(std::u16string_view text) { m_lines[1]->setText(ToQt(text)); }
void CIdentificationArea::SetInfoText(std::u16string_view text) { m_lines[2]->setText(ToQt(text)); }

void CIdentificationArea::SetDeviceImage(const QPixmap& picture)
{
    if (!picture.isNull()) Show(*m_deviceImage, picture);
}
void CIdentificationArea::SetCompanyLogo(const QPixmap& picture)
{
    if (!picture.isNull()) Show(*m_companyLogo, picture);
}
void CIdentificationArea::SetDeviceImageFromFile(std::u16string_view path)
{
    Show(*m_deviceImage, QPixmap(ToQt(path)));
}
void CIdentificationArea::SetCompanyLogoFromFile(std::u16string_view path)
{
    Show(*m_companyLogo, QPixmap(ToQt(path)));
}

// Smaller, yet with all the points that a sharp screen has.
void CIdentificationArea::Show(QLabel& place, QPixmap picture)
{
    const int highest = GetHeight() - 20;
    QSize size = picture.size();
    if (size.height() > highest) {
        const double scale = double(size.height()) / highest;
        size = {int(size.width() / scale), int(size.height() / scale)};
        const double ratio = devicePixelRatio();
        picture = picture.scaled(size * ratio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        picture.setDevicePixelRatio(ratio);
    }
    place.setPixmap(picture);
    place.resize(size);
    LayOut();
}

void CIdentificationArea::LayOut()
{
    m_companyLogo->move(width() - 10 - m_companyLogo->width(), 10);
    m_deviceImage->move(10, 10);
    const int left = m_deviceImage->width() + 20, line = UnitsToHeight(8);
    for (int i = 0; i < 3; ++i)
        m_lines[i]->setGeometry(left, 10 + i * (line + 4),
                                width() - 40 - m_companyLogo->width() - m_deviceImage->width(), line + 2);
}
