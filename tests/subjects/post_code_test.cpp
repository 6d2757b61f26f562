#include "common/dm.h"
#include "screen/forms/form.h"
#include "subjects/post_code.h"
#include "support/captions.h"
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
        const QByteArray body =
            "<results><common><totalCount>150</totalCount><currentPage>" + page +
            "</currentPage><countPerPage>98</countPerPage></common>"
            "<juso><roadAddr>서울특별시 중구 봄길 " +
            page + "</roadAddr><zipNo>0452" + page +
            "</zipNo><admCd>11140</admCd><jibunAddr>봄동 3</jibunAddr><detBdNmList>가동</detBdNmList>"
            "<bdNm>봄 &amp; 빌딩</bdNm><rn>봄길</rn></juso></results>";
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
        EXPECT_EQ(test::captioned(dialog, "AdvStringGrid1", 0),
                  "도로명주소 서울특별시 중구 봄길 2|지번주소 봄동 3|우편번호 04522|상세건물명 가동");
        QStringList texts;
        for (const auto* label : dialog.findChildren<QLabel*>())
            texts += label->text();
        EXPECT_EQ(texts.join(", "), "결과건 = 150, 페이지 = 2 / 2");
        for (int i = 0; i < 2; ++i)
            test::click(dialog, "BtnPrev"); // stays on the first
        test::click(dialog, "CheckDetail");
        test::click(dialog, "BtnSearch");
        EXPECT_EQ(test::captioned(dialog, "AdvStringGrid1", 0).section('|', 4),
                  "건물명 봄 & 빌딩|도로명 봄길");
        test::click(dialog, "BtnOK");
    });
    Form form({Field("zip", "우편번호"), Field("address", "주소"), Field("detail", "상세주소")});
    findAddress("zip", "address", "detail")(form);
    test::whenDialogOpens([](QWidget& dialog) { test::click(dialog, "BtnCancel"); });
    findAddress("zip", "address", "detail")(form);
    EXPECT_EQ(form.focusWidget(), form.control("detail"));
    EXPECT_EQ(form.value("zip"), "04521");
    EXPECT_EQ(form.value("address"), "서울특별시 중구 봄길 1");
    ASSERT_EQ(requests.size(), 5);
    EXPECT_TRUE(requests[0].startsWith(
        "GET "
        "/addrlink/addrLinkApi.do?currentPage=1&countPerPage=98&keyword=%EB%B4%84%EA%B8%B8&confmKey=a%2Bb "))
        << requests[0].toStdString();
    EXPECT_EQ(messages.texts, QStringList("주소 검색에 실패하였습니다."));
}
