#pragma once
#include <QBuffer>
#include <QImage>

namespace test {

// Taken by a phone that is held upright: stored on its side, in this size, with a note to turn it.
inline QByteArray phonePhoto(QSize lying)
{
    QImage image(lying, QImage::Format_Grayscale8);
    image.fill(0);
    QBuffer file;
    image.save(&file, "JPEG");
    return QByteArray(file.data())
        .insert(2, QByteArray::fromHex(
                       "ffe10022457869660000 4d4d002a00000008 0001 011200030000000100060000 00000000"));
}

} // namespace test
