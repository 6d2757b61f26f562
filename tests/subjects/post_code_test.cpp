/*
 * Tests the address search dialog that findAddress opens, against a local HTTP server which plays
 * the address service. The fixture points the INSTALLATION settings at that server, and each test
 * then scripts the dialog's clicks before the dialog opens. The server notes every request and
 * replies with one address per page, whose road and postal code end in the page number, so a test
 * can tell from the text which page it got.
 */
#include "screen/forms/form.h"
#include "subjects/post_code.h"
#include "support/captions.h"
#include "support/server.h"
#include "support/windows.h"

#include <atomic>
#include <QLabel>

namespace {

// The address service has two pages for any search.
class PostCode : public test::OneScreen<> {
  protected:
    PostCode() : OneScreen("HEAD", {}, &test::sharedDemo)
    {
        TDM::instance().IniInfo.WriteString("INSTALLATION", "ADDRESS_SERVICE", service.address(""));
        TDM::instance().IniInfo.WriteString("INSTALLATION", "ADDRESS_SERVICE_KEY", "a+b");
    }
    // Has searched for 봄길.
    void inSearch(const std::function<void(QWidget& dialog)>& act)
    {
        // The script must be handed over before findAddress runs, as it acts on the dialog which
        // that call opens. The blanks around the word must not reach the service: the first test
        // expects a bare keyword in the request.
        test::inNextDialog([&](QWidget& dialog) {
            test::type(dialog, "EditSearch", " 봄길 \n");
            act(dialog);
        });
        findAddress("zip", "address", "detail")(form);
    }
    static QString place(const QWidget& dialog)
    {
        QStringList texts;
        for (const auto* label : dialog.findChildren<QLabel*>())
            texts += label->text();
        // Joins the text of every label, so a label added to the dialog changes what the paging
        // test compares.
        return texts.join(", ");
    }
    void answer(QTcpSocket& socket)
    {
        const QByteArray request = test::readUntil(socket, "\r\n\r\n");
        requests += request;
        // The request is already noted here, so a failed search still counts in requests.
        if (hangsUp) return;
        const QByteArray page = request.contains("currentPage=2") ? "2" : "1";
        const QByteArray body =
            "<results><common><totalCount>150</totalCount><currentPage>" + page +
            "</currentPage><countPerPage>98</countPerPage></common>"
            "<juso><roadAddr>서울특별시 중구 봄길 " +
            page + "</roadAddr><zipNo>0452" + page +
            "</zipNo><admCd>11140</admCd><jibunAddr>봄동 3</jibunAddr><detBdNmList>가동</detBdNmList>"
            "<bdNm>봄 &amp; 빌딩</bdNm><rn>봄길</rn></juso></results>";
        // The length is in bytes, not characters, which matters for the Korean text.
        socket.write("HTTP/1.1 200 OK\r\nContent-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" +
                     body);
        socket.waitForBytesWritten();
    }

    Form form{{Field("zip", "우편번호"), Field("address", "주소"), Field("detail", "상세주소")}};
    QByteArrayList requests;
    std::atomic<bool> hangsUp = false;
    // Declared last so that it is destroyed first, while the requests and hangsUp its handler uses
    // still exist.
    const test::Server service{[this](QTcpSocket& socket) { answer(socket); }};
};

} // namespace

TEST_F(PostCode, AnAddressIsTakenIntoItsForm)
{
    inSearch([](QWidget& dialog) { test::click(dialog, "BtnOK"); });
    EXPECT_EQ(form.focusWidget(), form.control("detail"));
    EXPECT_EQ(form.value("zip"), "04521");
    EXPECT_EQ(form.value("address"), "서울특별시 중구 봄길 1");
    // The plus in the key a+b has to arrive as %2B, since a bare plus in a query can be read as a
    // blank.
    EXPECT_TRUE(requests.value(0).startsWith(
        "GET "
        "/addrlink/addrLinkApi.do?currentPage=1&countPerPage=98&keyword=%EB%B4%84%EA%B8%B8&confmKey=a%2Bb "))
        << requests.value(0).toStdString();
    test::inNextDialog([](QWidget& dialog) {
        test::click(dialog, "BtnOK"); // nothing to take yet
        EXPECT_FALSE(dialog.close());
        test::click(dialog, "BtnCancel");
    });
    findAddress("zip", "address", "detail")(form);
    EXPECT_EQ(form.value("zip"), "04521");
}

TEST_F(PostCode, PagesEndWithTheFirstAndTheLast)
{
    inSearch([](QWidget& dialog) {
        for (int i = 0; i < 2; ++i)
            test::click(dialog, "BtnNext");
        // 150 results at 98 a page make two pages, so the second click on BtnNext has nowhere to
        // go.
        EXPECT_EQ(place(dialog), "결과건 = 150, 페이지 = 2 / 2");
        for (int i = 0; i < 2; ++i)
            test::click(dialog, "BtnPrev");
        EXPECT_EQ(place(dialog), "결과건 = 150, 페이지 = 1 / 2");
    });
    // One search, one step forward and one back; the clicks past either end send nothing.
    EXPECT_EQ(requests.size(), 3);
}

TEST_F(PostCode, APageStaysWhenTheNextOneFails)
{
    inSearch([&](QWidget& dialog) {
        hangsUp = true;
        test::click(dialog, "BtnNext");
        EXPECT_EQ(said(), "주소 검색에 실패하였습니다.");
        hangsUp = false;
        // The failed step must not advance the page: this click has to fetch page 2, seen in
        // 04522.
        test::click(dialog, "BtnNext");
        EXPECT_EQ(test::captioned(dialog, "AdvStringGrid1", 0),
                  "도로명주소 서울특별시 중구 봄길 2|지번주소 봄동 3|우편번호 04522|상세건물명 가동");
    });
}

TEST_F(PostCode, DetailsAreShownOnRequest)
{
    inSearch([](QWidget& dialog) {
        test::click(dialog, "CheckDetail");
        test::click(dialog, "BtnSearch");
        // Skips the first four captioned parts, 0 to 3, leaving those that the details add.
        EXPECT_EQ(test::captioned(dialog, "AdvStringGrid1", 0).section('|', 4),
                  "건물명 봄 & 빌딩|도로명 봄길");
    });
}
