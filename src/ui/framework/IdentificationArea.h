// The area at the top of a user interface. It shows three lines of text about the device, with the device picture on
// the left and the logo of the manufacturer on the right. The background is white even if the frame uses a dark theme,
// because the pictures are designed for a white background. Pictures that are too tall are scaled down.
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

    // Set the three lines of text, from top to bottom.
    void SetDtmName(std::u16string_view text);
    void SetManufacturer(std::u16string_view text);
    void SetInfoText(std::u16string_view text);

    // If `picture` is null, the current picture stays. If the file at `path` cannot be read, no picture is shown.
    void SetDeviceImage(const QPixmap& picture);
    void SetDeviceImageFromFile(std::u16string_view path);
    void SetCompanyLogo(const QPixmap& picture);
    void SetCompanyLogoFromFile(std::u16string_view path);

private:
    void resizeEvent(QResizeEvent*) override { LayOut(); }
    void LayOut();
    void ShowPicture(QLabel& label, const QPixmap& picture);

    QLabel* m_textLines[3];
    QLabel* m_deviceImage;
    QLabel* m_companyLogo;
};
