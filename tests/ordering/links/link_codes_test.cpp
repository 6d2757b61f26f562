#include "books.h"
#include "ordering/links/accounting.h"
#include "platform/folders.h"
#include "screen/reports/report.h"
#include "support/chain.h"
#include "support/narrowing.h"
#include "support/server.h"

#include <bit>
#include <QFile>
#include <QStringDecoder>
#include <QtEndian>

using namespace ordering::links;
using namespace test;

namespace {

// "매장 연동코드 관리"
class LinkCodes : public Links {
  protected:
    void edit(const QString& store, const std::function<void(QWidget& dialog)>& act)
    {
        inNextDialog(act);
        doubleClick(screen, "DBAdvGrid1", lineOf(store));
    }
    Screen& screen = open(ShowStoreLinkCdForm);
};

} // namespace

TEST_F(LinkCodes, AreThoseOfTheUsersStoresFoundByBrandStoreAndUse)
{
    expectNarrowing(dynamic_cast<ReportScreen&>(screen),
                    {{"OptionBrand", "달보드레분식", "store_nm", {"홍대점", "신촌점", "인천구월점"}},
                     {"OptionDzniCUBUPaymentUse", "사용", "store_nm", {"강남점", "강남역점", "홍대점"}},
                     {"OptionStore", "분당\n", "store_nm", {"분당점"}}});
    asMaker("delete from erp_store_info_link_code "
            "where franchise_idx = 'F11062000001' and store_idx = 'I24010200003'");
    choose(screen, "OptionDzniCUBUPaymentUse", "미사용");
    screen.command(Tool::Refresh);
    EXPECT_TRUE(column(screen, "DBAdvGrid1", "store_nm").contains("분당점")) << "has no link at all";
    choose(screen, "OptionDzniCUBUPaymentUse", "전체");
    screen.command(Tool::Refresh);
    command(screen, Tool::Excel);
    EXPECT_TRUE(QFile::exists(workFolder("Excel") + "/매장 연동코드 관리.xlsx"));
    EXPECT_EQ(shown(screen, 1), "강남점|N0001|1001|사용") << "by name, behind 강남역점";

    become("HEADSTORE");
    Screen& codes = open(ShowStoreLinkCdForm);
    codes.command(Tool::Refresh);
    EXPECT_EQ(column(codes, "DBAdvGrid1", "store_nm"), (QStringList{"강남역점", "분당점", "홍대점"}));
}

TEST_F(LinkCodes, ADivisionIsPickedFromTheAccountingDatabase)
{
    const Books& books = Books::emptied();
    set("ACCOUNTING_DRIVER", "PostgreSQL Unicode");
    asMaker(QString("insert into directory.edm_duzon_icubu_payment values ('F11062000001', '%1', '%2', "
                    "'1000', '%3', 'x', 'NEOE', 'Y'), ('F24010200002', '', '', '2000', '', '', '', 'Y')")
                .arg(books.host, books.port, server("").user)
                .toUtf8());
    screen.command(Tool::Refresh);
    edit("강남점", [&](QWidget& dialog) {
        type(dialog, "EditDzniCubuPayment", "");
        EXPECT_EQ(press("BtnOK", &dialog), "더존 iCUBU 출금 연동코드를 확인해주십시오.");
        inNextDialog([](QWidget& picker) {
            EXPECT_EQ(column(picker, "DBAdvGrid1", "reg_nb"), (QStringList{"123-45-67890", "223-45-67890"}));
            type(picker, "OptionDivNm", "역\n");
            EXPECT_EQ(shown(picker), "1009|역삼|223-45-67890|이");
            doubleClick(picker, "DBAdvGrid1", 0);
        });
        click(dialog, "BtnSearch");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(shown(screen, lineOf("강남점")), "강남점|N0001|1009|사용");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "dzn_icubu_payment").count("1009"), 1);
    asMaker("update directory.edm_duzon_icubu_payment set dzn_use_yn = 'N'");
    EXPECT_FALSE(LoadDouzoneSettings());
    asMaker(
        "update directory.edm_duzon_icubu_payment set (franchise_idx, dzn_use_yn) = ('F11062000001', 'Y')");
    EXPECT_FALSE(LoadDouzoneSettings()) << "one of two";
}

TEST_F(LinkCodes, KeepWhatAColleagueHasChangedMeanwhile)
{
    const Neighbour neighbour;
    screen.command(Tool::Refresh);
    edit("강남점", [&](QWidget& dialog) {
        type(dialog, "EditBonsaCd", "n0001");
        EXPECT_EQ(press("BtnOK", &dialog), "변경된 사항이 없습니다.");
        asMaker("update erp_store_info_link_code set dzn_icubu_payment_use = 'N' "
                "where franchise_idx = 'F11062000001'");
        type(dialog, "EditDzniCubuPayment", "1009");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    EXPECT_EQ(shown(screen, lineOf("강남점")), "강남점|n0001|1009|");
    EXPECT_EQ(column(screen, "DBAdvGrid1", "bonsa_cd").count("n0001"), 1);
}

TEST_F(LinkCodes, SwitchingALinkOnAloneIsSaved)
{
    asMaker("update erp_store_info_link_code set dzn_icubu_payment_use = 'N' "
            "where franchise_idx = 'F11062000001'");
    screen.command(Tool::Refresh);
    inNextDialog([&](QWidget& dialog) {
        choose(dialog, "EditDzniCubuPaymentUse", "사용");
        EXPECT_EQ(press("BtnOK", &dialog), "");
    });
    gridOf(screen).goTo(lineOf("강남점"));
    command(screen, Tool::Save);
    EXPECT_EQ(cell(screen, "DBAdvGrid1", lineOf("강남점"), "dzn_icubu_payment_use_txt"), "사용");
}

TEST_F(Links, TheUsualDriverSendsThePasswordAsTypedOrNotAtAll)
{
    const auto arriving = [](const QString& typed) {
        QString read;
        {
            const Server accounting([&](QTcpSocket& socket) {
                const auto packet = [&] {
                    return socket.waitForReadyRead() ? socket.readAll().mid(8) : QByteArray();
                };
                packet();
                socket.write(QByteArray::fromHex("0401000f00000100 0100060001ff 02")); // no encryption
                const QByteArray login = packet();
                if (login.size() < 48) return;
                QByteArray word = login.mid(qFromLittleEndian<quint16>(login.data() + 44),
                                            2 * qFromLittleEndian<quint16>(login.data() + 46));
                for (char& byte : word)
                    byte = char(std::rotl(uchar(byte ^ 0xa5), 4));
                read = QStringDecoder(QStringDecoder::Utf16LE)(word);
            });
            ConnectDouzonePayment({"127.0.0.1", accounting.port, "user", typed});
        }
        return read;
    };
    for (const QString& typed : {booksPassword, QString("{비 밀}}")})
        EXPECT_EQ(arriving(typed), typed);
    for (const char* typed : {"x};y", "x}Driver=other.so;"}) {
        EXPECT_EQ(arriving(typed), "");
        EXPECT_TRUE(messages.last().startsWith("접속 정보에 사용할 수 없는")) << typed;
    }
}
