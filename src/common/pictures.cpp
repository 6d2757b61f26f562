#include "common/pictures.h"

#include "common/files.h"
#include "platform/net/http.h"
#include "platform/waiting.h"

#include <cmath>
#include <memory>
#include <QBuffer>
#include <QCoreApplication>
#include <QFile>
#include <QFutureWatcher>
#include <QImageReader>
#include <QPromise>
#include <QtEndian>
#include <QTextEdit>
#include <QThreadPool>

namespace {

constexpr double mostDots = 6e6;
constexpr qint64 mostBytes = 30'000'000;

// It doesn't become nothing, however thin it is.
QSize atLeastADot(QSize size)
{
    return size.expandedTo({1, 1});
}

// Of a PNG, which gets as much memory as its chunks claim to hold before they are read.
bool claimsMoreThanItHas(const QByteArray& png)
{
    for (qint64 at = 8; at + 8 <= png.size() && png.sliced(at + 4, 4) != "IEND";) {
        at += 12 + qint64(qFromBigEndian<quint32>(png.constData() + at));
        if (at > png.size()) return true;
    }
    return false;
}

// In a thread of the pool.
QByteArray fetch(const QString& address, const QPromise<QImage>& promise)
{
    waiting::setWay([&promise](const waiting::Sleep& sleep) {
        while (!promise.isCanceled())
            if (sleep(100)) return;
        throw net::Error("no longer wanted");
    });
    try {
        return net::fetch(
            {.address = address, .patience = 10, .mostMilliseconds = 120'000, .mostBytes = mostBytes});
    } catch (const net::Error& error) {
        if (!promise.isCanceled()) qWarning("%s not read: %s", qUtf8Printable(address), error.what());
        return {};
    }
}

QByteArray read(const QString& path)
{
    QFile file(path);
    return file.size() <= mostBytes && file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

QThreadPool& pool()
{
    static QThreadPool* const threads = [] {
        auto* made = new QThreadPool(qApp);
        made->setMaxThreadCount(6);
        return made;
    }();
    return *threads;
}

struct Arrival : QFutureWatcher<QImage> {
    using QFutureWatcher::QFutureWatcher;
    ~Arrival() override { cancel(); }
};

} // namespace

QImage DecodePicture(const QByteArray& bytes)
{
    if (bytes.isEmpty()) return {};
    for (const QByteArray format : {"jpeg", "bmp", "png", "gif"}) {
        QBuffer file;
        file.setData(bytes);
        QImageReader reader(&file, format);
        reader.setAutoDetectImageFormat(false);
        if (!reader.canRead()) continue;
        if (format == "png" && claimsMoreThanItHas(bytes)) return {};
        QSize size = reader.size();
        size.setHeight(std::abs(size.height())); // below 0 for a bitmap that begins at its top
        const double dots = double(size.width()) * size.height();
        // Only a JPEG becomes smaller while it is read.
        if (size.isEmpty() || dots > mostDots * (format == "jpeg" ? 11 : 4)) return {};
        if (dots > mostDots) reader.setScaledSize(atLeastADot(size * std::sqrt(mostDots / dots)));
        reader.setAutoTransform(true);
        return reader.read();
    }
    return {};
}

void LoadPicture(const QString& address, QObject* receiver, const std::function<void(const QImage&)>& show)
{
    const auto promise = std::make_shared<QPromise<QImage>>();
    auto* arrival = new Arrival(receiver);
    QObject::connect(arrival, &Arrival::finished, receiver, [arrival, show] {
        arrival->deleteLater();
        show(arrival->result());
    });
    promise->start();
    arrival->setFuture(promise->future());
    pool().start([promise, address, file = LocalFileAt(address)] {
        if (!promise->isCanceled())
            promise->addResult(DecodePicture(file.isEmpty() ? fetch(address, *promise) : read(file)));
        promise->finish();
    });
}

void AppendPictures(QTextEdit& page, const QStringList& addresses, int width,
                    const std::function<void(int, const QImage&)>& onArrival)
{
    delete page.findChild<QObject*>("awaitedPictures");
    auto* awaited = new QObject(&page);
    awaited->setObjectName("awaitedPictures");
    QTextDocument* document = page.document();
    QTextCursor end(document);
    end.movePosition(QTextCursor::End);
    for (int index = 0; index < addresses.size(); ++index) {
        const QString name = QString("picture:%1").arg(index);
        document->addResource(QTextDocument::ImageResource, name, {});
        end.insertText("\n\n");
        end.insertImage(name);
        LoadPicture(addresses[index], awaited, [=](const QImage& picture) {
            if (!picture.isNull()) {
                // A thin one isn't blown up to a page without end.
                const QSize room(width, std::max(picture.height(), 2 * width));
                const QSize size = atLeastADot(picture.size().scaled(room, Qt::KeepAspectRatio));
                document->addResource(QTextDocument::ImageResource, name,
                                      picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
                document->markContentsDirty(0, document->characterCount());
            }
            if (onArrival) onArrival(index, picture);
        });
    }
}
