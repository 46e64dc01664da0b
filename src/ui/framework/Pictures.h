// Scales device pictures and company logos, which can have any size.
#pragma once

#include <QPixmap>

// Scales the picture down if it is taller than `maxHeight`, but never scales it up. `maxHeight` is in
// device-independent pixels. The result has the full resolution of a screen with this pixel ratio.
inline QPixmap ScaledDownToHeight(const QPixmap& picture, int maxHeight, double pixelRatio)
{
    if (picture.height() <= maxHeight) return picture;
    const double scale = double(picture.height()) / maxHeight;
    const QSize size(int(picture.width() / scale), int(picture.height() / scale));
    QPixmap scaled = picture.scaled(size * pixelRatio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(pixelRatio);
    return scaled;
}
