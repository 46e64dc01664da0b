#pragma once

#include <QPixmap>

// Scales a device picture or company logo down to a height of `maxHeight` device-independent pixels. Never scales up.
// `pixelRatio` must be the device pixel ratio of the screen, otherwise the picture is blurred on high-resolution
// screens.
inline QPixmap ScaledDownToHeight(const QPixmap& picture, int maxHeight, double pixelRatio)
{
    if (picture.height() <= maxHeight) return picture;
    const double scale = double(picture.height()) / maxHeight;
    const QSize size(int(picture.width() / scale), int(picture.height() / scale));
    QPixmap scaled = picture.scaled(size * pixelRatio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled.setDevicePixelRatio(pixelRatio);
    return scaled;
}
