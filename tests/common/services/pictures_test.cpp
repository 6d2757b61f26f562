#include "common/pictures.h"
#include "support/photo.h"
#include "support/server.h"

#include <atomic>
#include <gtest/gtest.h>
#include <QBuffer>
#include <QImageWriter>
#include <QTest>
#include <QTextEdit>
#include <sys/resource.h>

static QByteArray fileOf(QSize size, const char* format)
{
    QImage image(size, QImage::Format_Grayscale8);
    image.fill(0);
    QBuffer file;
    QImageWriter(&file, format).write(image);
    return file.data();
}

TEST(Pictures, OnlyKnownFormatsAreDecodedUprightAndToABoundedSize)
{
    const QByteArray giant =
        fileOf({17, 19}, "jpeg")
            .replace(QByteArray::fromHex("0800130011"), QByteArray::fromHex("0875307530"));
    const std::tuple<const char*, QByteArray, QSize> cases[]{
        {"bitmap", fileOf({40, 30}, "bmp"), {40, 30}},
        {"bitmap from its top", fileOf({40, 30}, "bmp").replace(22, 4, "\xe2\xff\xff\xff"), {40, 30}},
        {"phone photo", test::phonePhoto({40, 30}), {30, 40}},
        {"large photo", fileOf({6000, 4000}, "jpeg"), {3000, 2000}},
        {"30,000 dots each way", giant, {0, 0}},
        {"drawing",
         "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'><rect width='9' height='9'/></svg>",
         {0, 0}},
    };
    for (const auto& [name, file, size] : cases)
        EXPECT_EQ(DecodePicture(file).size(), size) << name;
}

TEST(Pictures, AFewBytesFillNoMemory)
{
    const QByteArray text = QByteArray::fromHex("7fffff00") + "tEXt"; // of two gigabytes
    rusage before, after; // the first counts what started this program, too
    getrusage(RUSAGE_SELF, &before);
    EXPECT_TRUE(DecodePicture(fileOf({9, 9}, "png").insert(33, text)).isNull());
    getrusage(RUSAGE_SELF, &after);
    EXPECT_LT(after.ru_maxrss - before.ru_maxrss, 1'000'000);
}

TEST(Pictures, APageWaitsForNoHostAndAThinPictureStaysSmall)
{
    std::atomic<bool> isCalled = false, isLeft = false;
    const test::Server silent([&](QTcpSocket& socket) {
        isCalled = true;
        isLeft = socket.waitForDisconnected(9000);
    });
    const test::Server host([file = fileOf({1, 1000}, "jpeg")](QTcpSocket& socket) {
        socket.waitForReadyRead();
        socket.write("HTTP/1.0 200 OK\r\n\r\n" + file);
    });
    auto page = std::make_unique<QTextEdit>("공지");
    page->show();
    QList<int> arrived;
    AppendPictures(*page, {silent.address("/a.jpg"), host.address("/b.jpg")}, 580,
                   [&](int index, const QImage&) { arrived += index; });
    ASSERT_TRUE(QTest::qWaitFor([&] { return isCalled && !arrived.isEmpty(); }));
    EXPECT_EQ(arrived, QList{1});
    EXPECT_NEAR(page->document()->size().height(), 1200, 150);
    page.reset();
    EXPECT_TRUE(QTest::qWaitFor([&] { return bool(isLeft); }));
}
