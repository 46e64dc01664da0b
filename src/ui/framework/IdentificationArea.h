// The band at the top of a user interface: three lines of text about the device between its picture and the maker's
// logo. It is white, also in a dark frame, because the pictures are made for it. What is too high is shown smaller.
#pragma once

#include "platform/Text.h"
#include "ui/framework/Metrics.h"

#include <QPixmap>
#include <QWidget>

class QLabel;

class CIdentificationArea final : public QWidget
{
public:
    CIdentificationArea();

    int GetHeight() const { return UnitsToHeight(43); }

    void SetDtmName(std::u16string_view text);
    void SetManufacturer(std::u16string_view text);
    void SetInfoText(std::u16string_view text);

    // A null picture leaves the old one; a file that cannot be read leaves none.
    void SetDeviceImage(const QPixmap& picture);
    void SetDeviceImageFromFile(std::u16string_view path);
    void SetCompanyLogo(const QPixmap& picture);
    void SetCompanyLogoFromFile(std::u16string_view path);

private:
    void resizeEvent(QResizeEvent*) override { LayOut(); }
    void LayOut();
    void Show(QLabel& place, const QPixmap& picture);

    QLabel* m_lines[3];
    QLabel* m_deviceImage;
    QLabel* m_companyLogo;
};
