#pragma once

#include <QPixmap>

// Scales the picture down if it is taller than `maxHeight`. `pixelRatio` is the screen's device pixel ratio.
inline QPixmap ScaledDownToHeight(const QPixmap& picture, int maxHeight, double pixelRatio)
{
    if (picture.height() <= maxHeight) return picture;
    const double scale = double(picture.height()) / maxHeight;
    const QSize size(int(picture.width() / scale), int(picture.height() / scale));
    QPixmap scaled = picture.scaled(size * pixelRatio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(pixelRatio);
    return scaled;
}
