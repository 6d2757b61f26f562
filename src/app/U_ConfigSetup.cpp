// The options of a franchise, of a store, of a user and of this workstation.
#include "app/first_menu.h"
#include "app/option_page.h"
#include "app/password_change.h"
#include "app/scaling.h"
#include "app/screens.h"
#include "common/dm.h"
#include "common/login.h"
#include "common/lookups.h"
#include "common/options.h"
#include "common/ordering/goods_payment.h"
#include "common/switches.h"
#include "platform/ui/button.h"
#include "platform/ui/desktop.h"
#include "platform/ui/message.h"
#include "platform/ui/window_size.h"
#include "subjects/launchers.h"
#include "subjects/partner_pickers.h"

#include <QRegularExpression>
#include <QScrollArea>
#include <QTabWidget>
#include <QVBoxLayout>

namespace {

using enum OptionPage::Group;
using Row = OptionPage::Row;

constexpr auto notChanged = "수정 작업에 실패하였습니다.";

// All of it or nothing, and one user after the other.
void writeTogether(const std::function<bool()>& write)
{
    requireServer();
    db::Transaction transaction(tenant());
    lockOwner(GetFranchiseIdx());
    if (!write()) throw db::Error("the option was not saved");
    transaction.commit();
}

void store(Form& form, const std::function<bool()>& write, const QString& failed = notChanged)
{
    try {
        writeTogether(write);
        form.countAsRead();
    } catch (const db::Error& error) {
        ShowFailure(failed, error);
    }
}

Field useBox(const char* object)
{
    return Field("use", object, "", Field::Tick).unit("사용");
}

bool isUsed(const Form& form)
{
    return form.value("use") == "Y";
}

bool isUnused(const Form& form)
{
    return !isUsed(form);
}

void setUsed(Form& form, bool use)
{
    form.setValue("use", use ? "Y" : "N");
}

// The box of that field opens with the tick, and gets the cursor.
Field::Reaction leadsTo(const char* column)
{
    return [column](Form& form) {
        if (isUsed(form)) form.focus(column);
    };
}

// -- One of a few codes

struct ChoiceRow {
    const ChoiceOption& option;
    QString label;
    QStringList texts;
    const char *control, *button;
    QString unchosen;
    enum Lock { Open, NeedsServer, Split } lock = Open; // one chain can't change how its vouchers are split
};

Row rowOf(const ChoiceRow& choice)
{
    Choices positions;
    for (const QString& text : choice.texts)
        positions += Choice{QString::number(positions.size()), text};
    return {
        .label = choice.label,
        .fields = {Field("position", choice.control, "", {Field::Radio, positions})},
        .checks = {required("position", choice.unchosen)},
        .load =
            [choice](Form& form) {
                form.setObjectName(choice.control);
                form.setValue("position", QString::number(choice.option.get()));
            },
        .button = choice.button,
        .save =
            [choice](Form& form) {
                store(form, [&] { return choice.option.set(form.value("position").toInt()); });
            },
        .isLocked = (choice.lock != ChoiceRow::Open && !IsServerConnected(false)) ||
                    (choice.lock == ChoiceRow::Split && IsClientB()),
    };
}

// -- The rows of their own kind

Row firstScreen()
{
    return {
        .label = "로그인 첫 화면 바로가기",
        .fields = {Field("menu", "MenuGroupName", "", topMenuChoices()),
                   Field("item", "MenuListName", "")
                       .after("menu", [](const Form& form) { return subMenuChoices(form.value("menu")); })
                       .wide(260)
                       .beside(),
                   useBox("MenuUseYn").beside()},
        .checks = {{"item", [](const Form& form) { return isUnused(form) || !form.value("item").isEmpty(); },
                    "메뉴 또는 항목을 선택해주십시오."}},
        .load =
            [](Form& form) {
                const auto choose = [&](const char* column, const QString& name) {
                    for (const Choice& offered : Choices(form.choices(column)))
                        if (offered.code.compare(name, Qt::CaseInsensitive) == 0)
                            form.setValue(column, offered.code);
                };
                const FirstMenu first = GetFirstMenuSetting();
                choose("menu", first.menu);
                choose("item", first.item);
                setUsed(form, first.use);
            },
        .button = "BtnLoginFirstForm",
        .save =
            [](Form& form) {
                const auto write = [&] {
                    return form.exec(R"(update directory.erp_user_info
                               set erp_login_first_menu = :menu, erp_login_first_sub_menu = :item,
                                   erp_login_first_use = :use
                               where us_idx = :user)") ||
                           form.exec(R"(insert into directory.erp_user_info
                                   (us_idx, erp_caption_use, erp_login_first_menu, erp_login_first_sub_menu,
                                    erp_login_first_use)
                               values (:user, 'N', :menu, :item, :use))");
                };
                store(form, write, "저장에 실패하였습니다.");
            },
    };
}

Row scaling()
{
    return {
        .label = "화면 자동 크기 조절",
        .fields = {useBox("FormScaleUse")},
        .load = [](Form& form) { setUsed(form, ReadScaleOption()); },
        .button = "BtnFormScaleUse",
        .save =
            [](Form& form) {
                WriteScaleOption(isUsed(form));
                ReadScaleOption() == isUsed(form) ? form.countAsRead() : ShowMsg(notChanged);
            },
        .note = "화면 크기에 맞게 사이즈를 조절합니다. 종료 후 재시작시 적용됩니다.",
    };
}

Row depositMessage()
{
    static constexpr auto receiver = "VIRTUALBANK_SMS", sender = "VIRTUALBANK_SMS_TEL";
    const auto pickUser = [](Form& form) {
        QString user = form.value("us_idx"), name = form.value("us_name");
        if (!ShowFranStoreUserView(GetFranchiseIdx(), "MSTR", user, name)) return;
        form.setValue("us_idx", user);
        form.setValue("us_name", name);
    };
    return {
        .label = "가상계좌 입금 알림 (SMS)",
        .fields = {useBox("EditVirtualBankSmsUse"),
                   Field("us_name", "EditVirtualBankSmsUser", "", 12)
                       .filledBy("bsSkinButton5", "선택", pickUser)
                       .beside(),
                   Field("us_idx", "").unseen(), Field("tel", "EditVirtualBankSmsTel", "발신번호").beside()},
        .checks = {{"us_name",
                    [](const Form& form) { return isUnused(form) || !form.value("us_idx").isEmpty(); },
                    "사용자를 선택해주십시오."}},
        .load =
            [](Form& form) {
                const db::Rows user =
                    readRowsToShow("select us_idx, us_name from directory.erp_user where franchise_idx = "
                                   ":franchise and us_idx = :user",
                                   {{"user", ReadConfigOption(OptionOwner::Franchise, receiver)}});
                if (!user.isEmpty()) form.load(user.first());
                setUsed(form, ReadConfigOptionUse(receiver, {}).use);
                form.setValue("tel", ReadConfigOption(OptionOwner::Franchise, sender));
            },
        .button = "BtnVirtualBankSms",
        .save =
            [](Form& form) {
                if (isUsed(form)) {
                    form.setValue("tel", form.value("tel").remove(QRegularExpression("[^0-9-]")));
                    if (!form.check({{"tel", [](const Form& form) { return !form.value("tel").isEmpty(); },
                                      "발신번호를 확인해주십시오."}}))
                        return;
                }
                store(form, [&] {
                    return UpdateConfigOption(OptionOwner::Franchise, receiver, form.value("us_idx"),
                                              isUsed(form)) &&
                           UpdateConfigOption(OptionOwner::Franchise, sender, form.value("tel"));
                });
            },
        .note = "가상계좌 입금시 지정된 슈퍼바이저에서 선택한 사용자에게 문자를 발송시키는 서비스입니다.",
    };
}

Row orderMail()
{
    static constexpr auto option = "IPGO_EMAIL";
    return {
        .label = "발주 완료시 자동 메일 보내기",
        .fields = {useBox("EditIpGoEmailUseYN").onChange(leadsTo("address")),
                   Field("address", "EditIpGoEmailName", "EMAIL").closedWhen(isUnused).beside()},
        .checks = {required("address", "Email을 확인해주십시오.")},
        .load =
            [](Form& form) {
                requireServer();
                EnsureConfigOption(OptionOwner::Franchise, option, {}, false);
                setUsed(form, ReadConfigOptionUse(option, {}).use);
                form.setValue("address", ReadConfigOption(OptionOwner::Franchise, option));
            },
        .button = "BtnIpGoEmail",
        .save =
            [](Form& form) {
                store(form, [&] {
                    return UpdateConfigOption(OptionOwner::Franchise, option, form.value("address"),
                                              isUsed(form));
                });
            },
    };
}

// It changes what every store owes.
Row receivableStage()
{
    const ChoiceRow choice{MisuConfirmTypeOption,     "미수금 확정 단계",
                           {"수주확정", "출고완료"},  "EditBaljuMisuConfirmType",
                           "BtnBaljuMisuConfirmType", "미수금 확정 단계를 선택해주십시오."};
    Row row = rowOf(choice);
    row.caption = "*저장";
    row.save = [choice, save = row.save](Form& form) {
        const std::optional<QString> password =
            AskForPassword(choice.label, "관리자 비밀번호를 입력해주십시오.");
        if (!password) return;
        try {
            if (readRows("select directory.is_admin_password(:password)", {{"password", *password}})
                    .text(0, 0) != "t")
                return ShowMsg("비밀번호를 확인해주십시오.");
        } catch (const db::Error& error) {
            return ShowFailure(notChanged, error);
        }
        const QString question =
            "[ 주의 : 운영중 변경하지 마십시오 ]\r\r[%1] (을)를 [%2](으)로 설정합니다.\r\r진행하시겠습니까?";
        if (agrees(question.arg(choice.label, choice.texts[form.value("position").toInt()]))) save(form);
    };
    return row;
}

Row leastOrder()
{
    return {
        .label = "발주 제한 최소 금액",
        .fields = {useBox("EditBaljuLimitMinTotalSumUseYn").onChange(leadsTo("amount")),
                   Field("amount", "EditBaljuLimitMinTotalSumMoney", "", Field::Number)
                       .unit("원")
                       .closedWhen(isUnused)
                       .beside()},
        .load =
            [](Form& form) {
                const OrderMinSum least = ReadOrderMinSum();
                setUsed(form, least.use);
                form.setValue("amount", least.amount.toString());
            },
        .button = "BtnBaljuLimitMinTotalSum",
        .save =
            [](Form& form) {
                store(form, [&] { return SaveOrderMinSum({isUsed(form), form.number("amount")}); });
            },
    };
}

Row goodsPayment()
{
    const auto contractOf = [](const Form& form) -> GoodsPaymentSettings {
        return {isUsed(form), form.value("company"), form.value("management"), form.value("account")};
    };
    const auto isComplete = [contractOf](const Form& form) {
        const auto [use, company, management, account] = contractOf(form);
        return !use || !(company.isEmpty() || management.isEmpty() || account.isEmpty());
    };
    return {
        .label = "물품대금 즉시결제 서비스",
        .fields = {Field("use", "EditOptionKSANP", "", {Field::Radio, {{"N", "미사용"}, {"Y", "사용"}}}),
                   Field("company", "EditOptionKSANPCompName", "계약회사명"),
                   Field("management", "EditOptionKSANPCompNo", "고유 관리코드"),
                   Field("account", "EditOptionKSANPBankKey", "고유 계좌코드")},
        .checks = {required("use", "물품대금 즉시결제 서비스를 선택해주십시오."),
                   asking({"company", isComplete,
                           "계약관련 항목이 미등록되었습니다.\r매장 신규등록이 불가능합니다.\r그래도 "
                           "저장하시겠습니까?"})},
        .load =
            [](Form& form) {
                const GoodsPaymentSettings contract = GetGoodsPaymentSettings(GetFranchiseIdx());
                setUsed(form, contract.use);
                form.setValue("company", contract.companyName);
                form.setValue("management", contract.managementCode);
                form.setValue("account", contract.accountCode);
            },
        .button = "BtnOptionKSANP",
        .save =
            [contractOf](Form& form) {
                if (SaveGoodsPaymentSettings(GetFranchiseIdx(), contractOf(form))) form.countAsRead();
            },
        .note = "\nKSANP에서 발급되는 코드는 다음과 같습니다.\n\n"
                "    1. 계약회사명 : 회사명\n"
                "    2. 고유 관리코드 : 32자리 영문+숫자 코드  \n"
                "    3. 고유 계좌코드 : 1자리 코드\n\n"
                "발급된 코드를 모를 경우 KSANP에 문의해주십시오.\n\n"
                "[ 주의 ]\n이 코드가 미등록으로 저장될 경우 매장에서 등록 화면으로 연동이 정지됩니다.",
    };
}

// -- The pages

// clang-format off
QWidget* generalPage()
{
    auto* page = new OptionPage;
    page->add(Everybody, {firstScreen(), scaling()});
    page->add(HeadOffice, {
        rowOf({StoreBrandSelectOption, "매장 / 브랜드 구분", {"일반 방식", "지정 매장/브랜드 구분방식"},
               "EditStoreBrandSelectType", "bsSkinButton3", "매장/브랜드 구분을 선택해주십시오."}),
        depositMessage(),
        rowOf({NewOrderPopupOption, "신규 발주 팝업 알림", {"중지", "사용"},
               "EditFranchiseNewBaljuPopup", "bsSkinButton4", "중지/사용을 선택해주십시오."}),
    });
    return page;
}

QWidget* ordersPage()
{
    using enum ChoiceRow::Lock;
    auto* page = new OptionPage;
    page->add(Everybody, {
        rowOf({QtyDecimalsOption, "수주 관리 수량 소수자리", {"소수 첫째", "소수 둘째", "자동"},
               "EditBaljuQtyType", "BtnBaljuQtyType", "수주관리 수량 소수자리를 선택해주십시오."}),
    });
    page->add(HeadOffice, {
        orderMail(),
        rowOf({BaljuCenterOption, "센터별 전표 발생 구분", {"일반 방식", "센터별 분류 전표 방식"},
               "EditBaljuCenterType", "BtnBaljuCenterType", "센터별 분류 전표 방식을 확인해주십시오.", Split}),
        rowOf({BaljuJajeBaesongOption, "자재별 전표 발생 구분", {"일반 방식", "자재별 분류 전표 방식"},
               "EditBaljuJajeType", "BtnBaljuJajeType", "자재별 분류 전표 방식을 확인해주십시오.", Split}),
        rowOf({BaljuShowMoneyFranchiseOption, "금액 출력 구분 (본사)", {"금액 보이기", "금액 감추기"},
               "EditBaljuShowMoneyFranchise", "BtnBaljuShowMoneyFranchise",
               "본사 금액 보이기 / 감추기를 확인해주십시오.", NeedsServer}),
        rowOf({BaljuShowMoneyStoreOption, "금액 출력 구분 (매장)", {"금액 보이기", "금액 감추기"},
               "EditBaljuShowMoneyStore", "BtnBaljuShowMoneyStore",
               "매장 금액 보이기 / 감추기를 확인해주십시오.", NeedsServer}),
        rowOf({BaljuFormTypeFranchiseOption, "수주 관리 입력폼 선택 (본사)", {"목록 선택 방식", "POS 선택 방식", "직접 입력 방식"},
               "EditBaljuFormTypeFranchise", "BtnBaljuFormTypeFranchise", "본사 선택 방식을 확인해주십시오.", NeedsServer}),
        rowOf({BaljuFormTypeStoreOption, "수주 관리 입력폼 선택 (매장)", {"목록 선택 방식", "POS 선택 방식"},
               "EditBaljuFormTypeStore", "BtnBaljuFormTypeStore", "매장 선택 방식을 확인해주십시오.", NeedsServer}),
        rowOf({BaljuSupplierOption, "거래명세서 공급자 선택", {"본사", "센터"},
               "EditGongGupJaType", "BtnGongGupJaType", "거래명세서 공급자 선택을 확인해주십시오.", NeedsServer}),
        rowOf({BillListTypeOption, "거래명세서", {"A4 1/2장 출력", "A4 1장 출력"},
               "EditBaljuBillListType", "BtnBaljuBillListType", "거래명세서 출력 방식을 확인해주십시오.", NeedsServer}),
        rowOf({GoodsSortOption, "수발주 자재 정렬", {"자재명 정렬", "코드 정렬"},
               "EditBaljuGoodsSortType", "BtnBaljuGoodsSortType", "수발주 자재 정렬을 선택해주십시오."}),
        rowOf({PurchaseFormTypeOption, "매입 관리 입력폼 선택", {"목록 선택 방식", "직접 입력 방식"},
               "EditPurchaseRegType", "bsSkinButton1", "매입관리 입력폼을 선택해주십시오."}),
        receivableStage(),
        rowOf({NoticeCheckOption, "공지 미확인시 매장 발주제한", {"미사용", "일반공지", "긴급공지", "전체"},
               "EditOptionBaljuNoticeCheck", "BtnBaljuNoticeCheck", "공지 미확인시 매장 발주제한을 선택해주십시오."}),
        rowOf({TaxIncludeOption, "자재단가 부가세별도 표현구분", {"부가세 포함 표현", "부가세 제외 표현"},
               "EditOptionBaljuTaxInclude", "BtnOptionBaljuTaxInclude", "자재단가 부가세별도 표현구분을 선택해주십시오."}),
        rowOf({PrintBankInfoOption, "거래명세서 계좌 선택", {"입금계좌", "가상계좌", "미사용"},
               "OptionPrintBank", "BtnPrintBank", "거래명세서 계좌 선택을 선택해주십시오."}),
        leastOrder(),
    });
    page->add(Stores, {
        rowOf({WebBaljuOption, "웹 발주 화면 우선 선택", {"기본화면", "발주화면"},
               "EditOptionWebBalju", "BtnOptionWebBalju", "웹 발주 화면 우선 선택을 선택해주십시오."}),
    });
    return page;
}

QWidget* purchasingPage()
{
    auto* page = new OptionPage;
    page->add(HeadOffice, {
        rowOf({CenterPurchaseShowMoneyOption, "센터 매입관리 금액 보기 선택", {"보이기", "감추기"},
               "EditOptionCenterPurchaseShowMoneyType", "BtnOptionCenterPurchaseShowMoneyType",
               "센터 매입관리 금액 보기를 선택해주십시오."}),
    });
    return page;
}
// clang-format on

QWidget* goodsPaymentPage()
{
    auto* page = new OptionPage;
    page->add(HeadOffice, {goodsPayment()});
    return page;
}

// A page is made anew each time it comes to the front, and so shows what others have saved meanwhile; unless
// something was typed there.
class TfmConfigSetup : public ui::Dialog {
  public:
    TfmConfigSetup() : Dialog(ui::windowInUse())
    {
        setObjectName("TfmConfigSetup");
        setWindowTitle("환경 설정 관리");
        tabs_->setObjectName("PageControl1");
        addPage("일반 관리 옵션", generalPage);
        addPage("수발주 관리 옵션", ordersPage);
        addPage("매입 관리 옵션", purchasingPage);
        addPage("더존 i CUBE(회계)", launch::MakeDuzonICubePage);
        addPage("더존 i U", launch::MakeDuzonIUPage);
        addPage("물품대금 서비스", goodsPaymentPage);
        connect(tabs_, &QTabWidget::currentChanged, this, &TfmConfigSetup::showPage);
        showPage(0);

        auto* rows = new QVBoxLayout(this);
        rows->addWidget(tabs_, 1);
        rows->addWidget(ui::makeButton("BtnOK", "닫기", [this] { close(); }), 0, Qt::AlignRight);
        ui::sizeWindow(*this, {880, 680});
    }

  private:
    void addPage(const QString& caption, const std::function<QWidget*()>& make)
    {
        if (!make) return;
        auto* frame = new QScrollArea;
        frame->setFrameShape(QFrame::NoFrame);
        frame->setFocusPolicy(Qt::NoFocus);
        frame->setWidgetResizable(true);
        tabs_->addTab(frame, caption);
        pages_ += make;
    }
    void showPage(int index)
    {
        auto* frame = static_cast<QScrollArea*>(tabs_->widget(index));
        if (!ui::holdsWork(*frame)) frame->setWidget(pages_[index]());
    }

    QTabWidget* const tabs_ = new QTabWidget;
    QList<std::function<QWidget*()>> pages_;
};

} // namespace

void ShowConfigSetup()
{
    TfmConfigSetup().exec();
}
