// The header of a user interface: a picture of the device, three lines of text and a logo.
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

    int GetHeight() const { return VerticalDialogUnitsToPixels(43); }

    // These functions set the three lines of text, from top to bottom.
    void SetDtmName(std::u16string_view text);
    void SetManufacturer(std::u16string_view text);
    void SetInfoText(std::u16string_view text);

    void SetDeviceImage(const QPixmap& picture);           // Ignores a null picture.
    void SetDeviceImageFromFile(std::u16string_view path); // Shows no picture if the file cannot be read.
    void SetCompanyLogo(const QPixmap& picture);           // Ignores a null picture.
    void SetCompanyLogoFromFile(std::u16string_view path); // Shows no logo if the file cannot be read.

private:
    void resizeEvent(QResizeEvent*) override { LayOut(); }
    void LayOut();
    void ShowPicture(QLabel& label, const QPixmap& picture);

    QLabel* m_textLines[3];
    QLabel* m_deviceImage;
    QLabel* m_companyLogo;
};
