#pragma once

#include <QPixmap>

// Scales the picture down if it is taller than `maxHeight`. Uses `pixelRatio`, the screen's device pixel ratio, to keep
// the picture sharp on high-resolution screens.
inline QPixmap ScaledDownToHeight(const QPixmap& picture, int maxHeight, double pixelRatio)
{
    if (picture.height() <= maxHeight) return picture;
    const double scale = double(picture.height()) / maxHeight;
    const QSize size(int(picture.width() / scale), int(picture.height() / scale));
    QPixmap scaled = picture.scaled(size * pixelRatio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(pixelRatio);
    return scaled;
}
