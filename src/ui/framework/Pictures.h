// Pictures of devices and makers, which come in any size.
#pragma once

#include <QPixmap>

// Smaller if it is higher than that, never larger, and with all the points that a sharp screen has.
inline QPixmap ScaledToHeight(const QPixmap& picture, int highest, double pixelRatio)
{
    if (picture.height() <= highest) return picture;
    const double scale = double(picture.height()) / highest;
    const QSize size(int(picture.width() / scale), int(picture.height() / scale));
    QPixmap scaled = picture.scaled(size * pixelRatio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(pixelRatio);
    return scaled;
}
