#include "common/dm.h"
#include "screen/forms/form.h"
#include "subjects/post_code.h"
#include "support/screen.h"
#include "support/server.h"

#include <gtest/gtest.h>
#include <QLabel>

TEST(PostCode, PagesThroughAddressesAndTakesOne)
{
    QByteArrayList requests;
    const test::Server service([&](QTcpSocket& socket) {
        QByteArray request;
        while (!request.endsWith("\r\n\r\n") && socket.waitForReadyRead(2000))
            request += socket.readAll();
        requests += request;
        if (requests.size() == 2) return;
        const QByteArray page = request.contains("currentPage=2") ? "2" : "1";
        const QByteArray body = "<results><common><totalCount>150</totalCount><currentPage>" + page +
                                "</currentPage><countPerPage>98</countPerPage></common>"
                                "<juso><roadAddr>서울특별시 중구 봄길 " +
                                page + "</roadAddr><zipNo>0452" + page +
                                "</zipNo><admCd>11140</admCd><bdNm>봄 &amp; 빌딩</bdNm></juso></results>";
        socket.write("HTTP/1.1 200 OK\r\nContent-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" +
                     body);
        socket.waitForBytesWritten();
    });
    test::Messages messages;
    TDM::instance().IniInfo.WriteString("INSTALLATION", "ADDRESS_SERVICE", service.address(""));
    TDM::instance().IniInfo.WriteString("INSTALLATION", "ADDRESS_SERVICE_KEY", "a+b");
    test::whenDialogOpens([&](QWidget& dialog) {
        test::click(dialog, "BtnOK"); // nothing to take yet
        test::type(dialog, "EditSearch", " 봄길 \n");
        test::picture(dialog, "TfmPostCodeSearch");
        EXPECT_FALSE(dialog.close());
        test::click(dialog, "BtnNext"); // fails
        test::click(dialog, "BtnNext");
        test::click(dialog, "BtnNext"); // the last page
        test::click(dialog, "BtnOK");
    });
    Form form({Field("zip", "우편번호"), Field("address", "주소"), Field("detail", "상세주소")});
    findAddress("zip", "address", "detail")(form);
    EXPECT_EQ(form.value("zip"), "04522");
    EXPECT_EQ(form.value("address"), "서울특별시 중구 봄길 2");
    ASSERT_EQ(requests.size(), 3);
    EXPECT_TRUE(requests[0].startsWith(
        "GET "
        "/addrlink/addrLinkApi.do?currentPage=1&countPerPage=98&keyword=%EB%B4%84%EA%B8%B8&confmKey=a%2Bb "))
        << requests[0].toStdString();
    EXPECT_EQ(messages.texts, QStringList("주소 검색에 실패하였습니다."));
}
