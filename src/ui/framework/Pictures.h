// Scales device pictures and company logos, which can have any size.
#pragma once

#include <QPixmap>

// Scales the picture down if its height exceeds `highest`, which is in device-independent pixels. Never scales the
// picture up. A scaled picture uses the full resolution of a screen with this pixel ratio.
inline QPixmap ScaledDownToHeight(const QPixmap& picture, int highest, double pixelRatio)
{
    if (picture.height() <= highest) return picture;
    const double scale = double(picture.height()) / highest;
    const QSize size(int(picture.width() / scale), int(picture.height() / scale));
    QPixmap scaled = picture.scaled(size * pixelRatio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(pixelRatio);
    return scaled;
}
