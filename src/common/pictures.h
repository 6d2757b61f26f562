#pragma once
#include <functional>
#include <QImage>

class QObject;
class QTextEdit;

// A picture that somebody else has made: JPEG, BMP, PNG or GIF, whatever its file is called. It stands
// upright and has six million dots at most. Null for everything else.
QImage DecodePicture(const QByteArray& bytes);

// Fetches and decodes what lies at a web address, or at the `address` of a file, while the windows go on.
// `show` is called later, with a null picture when there is none or its host stays silent, and not at all
// once `receiver` is gone.
void LoadPicture(const QString& address, QObject* receiver, const std::function<void(const QImage&)>& show);

// Ends a page with these pictures, so wide. Each has a placeholder until it comes; those that an earlier call
// still waits for are given up.
void AppendPictures(QTextEdit& page, const QStringList& addresses, int width,
                    const std::function<void(int index, const QImage&)>& onArrival = {});
