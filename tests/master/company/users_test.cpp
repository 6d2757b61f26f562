#include "app/menu.h"
#include "common/options.h"
#include "components/controls/RkOptionBox.h"
#include "master/company/U_StoreManageEmployeeRegister.h"
#include "windows.h"

#include <QTabWidget>

namespace {

class Users : public Company {
  protected:
    void open(const char* id, UsersOf whose)
    {
        become(id);
        Company::open([whose] { ShowStoreManageEmployeeForm(whose); });
    }
    // Fills the editor, saves, and leaves it in any case.
    void edit(Tool tool, const QList<std::pair<const char*, QString>>& values,
              const QString& pictureName = {})
    {
        bool opened = false;
        test::whenDialogOpens([&](QWidget& dialog) {
            opened = true;
            for (const auto& [name, value] : values)
                test::type(dialog, name, value);
            if (!pictureName.isEmpty()) test::picture(dialog, pictureName);
            test::click(dialog, "BtnOK");
            if (dialog.isVisible()) test::click(dialog, "BtnCancel");
        });
        command(tool);
        EXPECT_TRUE(opened);
    }
    bool fits(const char* id, const char* password)
    {
        return ask("select directory.is_password(us_idx, :password) from directory.erp_user where "
                   "us_code = :id",
                   {{"password", password}, {"id", id}}) == "t";
    }
};

// 분당점 has a second user, 가점원.
class StoreUsers : public Users {
  protected:
    void enter()
    {
        open("HEAD", UsersOf::Stores);
        test::type(*screen, "OptionStore", "분당\n");
        EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "US_CODE"), QStringList("STORE3"));
        edit(Tool::New, {{"EditUsCode", "clerk3"}, {"EditUsPass", "1"}, {"EditUsName", "가점원"}});
    }
};

// Of 정유진, who may be limited to some stores or brands.
class Scopes : public Users {
  protected:
    Scopes()
    {
        open("HEAD", UsersOf::HeadOffice);
        goTo("SUPER1");
        user_ = test::gridOf(*screen).currentRow()->text("us_idx");
        theirs_ = colleagues();
    }
    ~Scopes() override { EXPECT_EQ(colleagues(), theirs_) << "ticks of other users"; }

    QString scope() const
    {
        return ask("select string_agg(store_nm, ' ' order by store_nm) from store_scope(:user)",
                   {{"user", user_}});
    }
    void limitToStores()
    {
        test::asMaker("update directory.erp_user set us_ctrl_store_type = '3' where us_code = 'SUPER1'");
        tenant().exec("update erp_user_store_mng set manager_check = 1 where us_idx = :user and store_idx in "
                      "('I24010200001', 'I24010200003')",
                      {{"user", user_}});
        command(Tool::Refresh);
        goTo("SUPER1");
        EXPECT_EQ(scope(), "강남점 분당점");
    }
    void inScope(const Act& act)
    {
        test::inDialog([&] { test::click(*screen, "BtnStoreMng"); }, act);
    }
    QString user_;

  private:
    QString colleagues() const
    {
        return ask(
            "select string_agg(subject, ' ' order by us_idx, subject) "
            "from (select us_idx, store_idx, manager_check from erp_user_store_mng union all "
            "select us_idx, brand_idx, manager_check from erp_user_brand_mng) m (us_idx, subject, is_ticked) "
            "where is_ticked = 1 and us_idx <> :user",
            {{"user", user_}});
    }
    QString theirs_;
};

// The menu items that a user of head office and one of a store are given.
class MenuRights : public Users {
  protected:
    MenuRights()
    {
        MainMenu::instance().set(mainMenuItems());
        tenant().exec(
            "insert into esc_admin (esc_store_idx, esc_fran_or_store, esc_user_idx, esc_menu, esc_use_yn) "
            "values ('F11062000001', '1', 'colleague', 'fmStoreManageEmployee1', 'N')");
    }
    static TRkOptionBox* box(const QWidget& dialog, const char* item)
    {
        for (auto* box : dialog.findChildren<TRkOptionBox*>())
            if (box->KeyOptionIdx == item) return box;
        throw std::runtime_error(std::string("no box for ") + item);
    }
    static bool isOffered(const QWidget& dialog, const char* item)
    {
        return std::ranges::any_of(dialog.findChildren<TRkOptionBox*>(),
                                   [item](const TRkOptionBox* box) { return box->KeyOptionIdx == item; });
    }
    static bool isSeen(const char* item)
    {
        ApplyMenuPermissions(GetLoginUserIdx());
        return MainMenu::instance().find(item)->isVisible;
    }
    static void withhold(const char* item)
    {
        tenant().exec("insert into esc_admin (esc_store_idx, esc_fran_or_store, esc_user_idx, esc_menu, "
                      "esc_master_or_sub, esc_use_yn) values (:owner, :side, :user, :item, 'S', 'N')",
                      {{"owner", IsStoreLogin() ? GetStoreIdx() : GetFranchiseIdx()},
                       {"side", IsStoreLogin() ? "2" : "1"},
                       {"user", GetLoginUserIdx()},
                       {"item", item}});
    }
    // In the dialog of each of the two.
    void forBothSides(const Act& act)
    {
        for (const auto& [id, whose] :
             {std::pair("HEAD", UsersOf::HeadOffice), {"STORE3", UsersOf::Stores}}) {
            SCOPED_TRACE(id);
            open(id, whose);
            goTo(id);
            test::inDialog([&] { test::click(*screen, "BtnAdmin"); },
                           [&](QWidget& dialog) {
                               act(dialog);
                               test::picture(dialog, QString("menu-rights-") + id);
                           });
        }
        EXPECT_EQ(said(), "");
    }
    static constexpr auto usersOfStores = "fmStoreManageEmployee1", stores = "N2"; // the group of that item
};

} // namespace

TEST_F(Users, AreFoundByTheirUseAndKind)
{
    open("HEAD", UsersOf::HeadOffice);
    test::choose(*screen, "OptionUseYn", "미사용");
    EXPECT_EQ(column("US_CODE"), "HEADOFF");
    test::choose(*screen, "OptionUseYn", "사용");
    test::choose(*screen, "OptionGubun", "센터");
    EXPECT_EQ(column("US_CODE"), "CENTER2|CENTER1");
    test::choose(*screen, "OptionGubun", "전체");
    EXPECT_EQ(column("US_CODE").section('|', -5), "HEADMENU|CENTER2|CENTER1|CONSIGN2|CONSIGN1");
    test::choose(*screen, "OptionGubun", "본사");
    EXPECT_EQ(column("US_CODE"), "SUPER2|HEAD|HEADSTORE|LOST3|HEADBRAND|SUPER1|HEADMENU");
    EXPECT_EQ(test::captioned(*screen, first, 1).section('|', 0, 5),
              "구분 본사|사용자명 김하늘|아이디 HEAD|사용여부 Y|조회조건 전체매장|부서 경영지원팀");
}

TEST_F(Users, AreListedWithWhatTheyAreLimitedTo)
{
    open("HEAD", UsersOf::HeadOffice);
    test::choose(*screen, "OptionGubun", "본사");
    EXPECT_EQ(column("US_CTRL_STORE_TYPE_TXT"), "미지정|전체매장|매장별|미지정|브랜드별|미지정|미지정");
}

TEST_F(Users, AChangeKeepsTheirKind)
{
    open("HEAD", UsersOf::HeadOffice);
    test::choose(*screen, "OptionGubun", "전체");
    goTo("CENTER1");
    edit(Tool::Save, {{"EditUsPart", "물류2팀"}});
    EXPECT_EQ(ask("select concat_ws(' ', us_cls0, us_fran_or_store, us_store_idx, us_part) "
                  "from directory.erp_user where us_code = 'CENTER1'"),
              "CNTR 3 001 물류2팀");
}

TEST_F(Users, NeedAnIdAPasswordAndAName)
{
    open("HEAD", UsersOf::HeadOffice);
    inEditor(Tool::New, [&](QWidget& editor) {
        for (const char* box : {"EditUsCode", "EditUsPass", "EditUsName"})
            test::type(editor, box, "x");
        expectRequired(editor, "BtnOK",
                       {{"EditUsCode", "아이디를 확인해주십시오."},
                        {"EditUsPass", "비밀번호를 확인해주십시오."},
                        {"EditUsName", "사용자 명을 확인해주십시오."}});
        EXPECT_EQ(test::captioned(editor), "*아이디 x|*비밀번호 x|*사용자명 x|사용여부 Y/2|사용 N/2");
    });
}

TEST_F(Users, ANewOneLogsInAndSeesNoStoreYet)
{
    open("HEAD", UsersOf::HeadOffice);
    edit(Tool::New,
         {{"EditUsCode", " newbie "},
          {"EditUsPass", "Secret"},
          {"EditUsName", "나새롬"},
          {"EditCaption", "새 제목"}},
         "user-new");
    EXPECT_EQ(said(), "");
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("us_code"), "NEWBIE");
    EXPECT_TRUE(fits("NEWBIE", "SECRET"));
    EXPECT_EQ(ask("select concat(us_idx like 'I%', us_cls0, us_fran_or_store, us_store_idx, "
                  "us_ctrl_store_type, us_telno, us_update_date) "
                  "from directory.erp_user where us_code = 'NEWBIE'"),
              "tMSTR10--");
    EXPECT_EQ(ask("select concat(erp_caption, erp_caption_use) from directory.erp_user_info join "
                  "directory.erp_user using "
                  "(us_idx) where us_code = 'NEWBIE'"),
              "새 제목N");
    // A line for every brand and store, with nothing ticked.
    EXPECT_EQ(ask(R"(
        select concat((select count(*) from erp_user_brand_mng m where m.us_idx = u.us_idx and manager_check = 0)
                          = (select count(*) from directory.ecm_brand b where b.franchise_idx = u.franchise_idx),
                      (select count(*) from erp_user_store_mng m where m.us_idx = u.us_idx and manager_check = 0)
                          = (select count(*) from directory.ecm_store_info join directory.ecm_brand b using (brand_idx)
                             where b.franchise_idx = u.franchise_idx))
        from directory.erp_user u where us_code = 'NEWBIE')"),
              "tt");
}

TEST_F(Users, OfCentresAndConsignorsAreNotEnteredAmongThoseOfHeadOffice)
{
    open("HEAD", UsersOf::HeadOffice);
    for (const char* kind : {"센터", "위탁"}) {
        test::choose(*screen, "OptionGubun", kind);
        EXPECT_TRUE(refusalOf(Tool::New).startsWith("센터와 위탁업체의 사용자는")) << kind;
    }
}

TEST_F(Users, AnEmptyPasswordBoxKeepsThePassword)
{
    open("HEAD", UsersOf::HeadOffice);
    goTo("SUPER1");
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_EQ(editor.focusWidget()->objectName(), "EditUsName"); // not the password's box
        test::type(editor, "EditUsName", "정새이름");
        test::click(editor, "BtnOK");
    });
    EXPECT_TRUE(fits("SUPER1", "DEMO"));
    edit(Tool::Save, {{"EditUsPass", "Another"}});
    EXPECT_TRUE(fits("SUPER1", "ANOTHER"));
}

TEST_F(Users, IdsAreUniqueOverAllFranchises)
{
    open("HEAD", UsersOf::HeadOffice);
    const QString taken = "아이디가 이미 존재합니다. 확인해주십시오.";
    edit(Tool::New, {{"EditUsCode", "member1"}, {"EditUsPass", "1"}, {"EditUsName", "나새롬"}});
    EXPECT_EQ(messages.texts, QStringList(taken));

    // Somebody else takes the ID between the check and the save.
    test::Rival rival(login.database,
                      "insert into directory.erp_user (us_idx, us_code) values ('X', 'FAST')");
    edit(Tool::New, {{"EditUsCode", "fast"}, {"EditUsPass", "1"}, {"EditUsName", "나새롬"}});
    EXPECT_EQ(messages.texts, (QStringList{taken, taken}));
    EXPECT_EQ(ask("select count(*) from directory.erp_user where upper(us_code) = 'FAST'"), "1");
}

TEST_F(Users, StoresLearnTheNewNameAndNumberOfTheirSupervisor)
{
    open("HEAD", UsersOf::HeadOffice);
    tenant().script(R"(
        delete from ss_etc_option where title in ('FRANEMPNM', 'FRANTELNO');
        insert into ss_etc_option (store_idx, title, posno, note, send_yn)
        select store_idx, title, '001', 'old', 'Y' from directory.ecm_store_info, unnest(array['FRANEMPNM', 'FRANTELNO']) title)");
    const QByteArray told =
        "select string_agg(distinct concat(title, ':', note), ' ' order by concat(title, ':', note)) "
        "from ss_etc_option where send_yn = 'N'";
    test::asMaker("update directory.erp_user set us_telno = '02-3-4', us_cellphone = '011-5-6', "
                  "us_ctrl_store_type = '3' where us_code "
                  "= 'SUPER1'");
    goTo("SUPER1");
    edit(Tool::Save, {{"EditUsPart", "영업3팀"}});
    EXPECT_EQ(ask(told), "");
    inEditor(Tool::Save, [](QWidget& editor) {
        test::asMaker("update directory.erp_user set us_cellphone = '010-1-2' where us_code = 'SUPER1'");
        test::type(editor, "EditUsName", "정새이름");
        test::click(editor, "BtnOK");
    });
    EXPECT_EQ(ask(told), "FRANEMPNM:정새이름 FRANTELNO:010-1-2");
    EXPECT_EQ(ask("select count(*) from ss_etc_option where title = 'FRANEMPNM' and send_yn = 'N'"),
              ask("select count(*) from erp_store_supervisor join directory.erp_user on us_idx = user_idx "
                  "where is_supervisor = 1 and us_code = 'SUPER1'"));
    tenant().exec("update ss_etc_option set send_yn = 'Y'");
    edit(Tool::Save, {{"EditUsCellNo3", "9"}});
    EXPECT_EQ(ask(told), "FRANEMPNM:정새이름 FRANTELNO:010-1-9");
    EXPECT_EQ(said(), "");
}

TEST_F(Users, KeepWhateverIsTyped)
{
    open("HEAD", UsersOf::HeadOffice);
    test::asMaker("update directory.erp_user set us_telno = '02-3-4', us_cellphone = '011-5-6', "
                  "us_ctrl_store_type = '3' where us_code "
                  "= 'SUPER1'");
    goTo("SUPER1");
    edit(Tool::Save, {{"EditUsPart", "영업3팀"}});
    test::asMaker("update directory.erp_user_info set erp_caption = '제목', erp_caption_use = 'Y'");
    inEditor(Tool::Save, [](QWidget& editor) {
        EXPECT_EQ(test::captioned(editor),
                  "아이디 SUPER1|*사용자명 정유진|사용여부 Y/2|부서 영업3팀|전화번호 02-3-4|휴대번호 "
                  "011-5-6|ERP타이틀 제목|사용 Y/2");
        test::picture(editor, "user-edit");
    });
    test::choose(*screen, "OptionUseYn", "선택");
    goTo("SUPER1");
    expectStored(Tool::Save);
    EXPECT_EQ(ask("select concat(us_ctrl_store_type, us_update_date::date = sysdate()::date) "
                  "from directory.erp_user where us_code = 'SUPER1'"),
              "3t");
    EXPECT_EQ(said(), "");
}

TEST_F(Users, AUserDeletedMeanwhileIsNotSaved)
{
    open("HEAD", UsersOf::HeadOffice);
    test::asMaker("delete from directory.erp_user where us_idx = '" +
                  test::gridOf(*screen).currentRow()->text("us_idx").toUtf8() + '\'');
    edit(Tool::Save, {{"EditUsName", "아무개"}});
    EXPECT_EQ(messages.texts, QStringList("화면을 닫고 다시 시도해주십시오."));
}

TEST_F(StoreUsers, HeadOfficeListsThemInItsOwnWindowWithoutMenuRights)
{
    open("HEAD", UsersOf::HeadOffice);
    test::picture(*screen, "users-of-head-office");
    ShowStoreManageEmployeeForm(UsersOf::Stores);
    EXPECT_EQ(Workspace::instance().screens(), QList<Screen*>{screen}); // the same window
    EXPECT_EQ(screen->windowTitle(), "매장 사용자 관리");
    EXPECT_EQ(screen->findChild<QWidget*>("BtnAdmin"), nullptr) << "only a store limits its users";
}

TEST_F(StoreUsers, AreListedOnceTheirStoreIsFound)
{
    open("HEAD", UsersOf::Stores);
    command(Tool::New); // nobody's user: nothing opens
    command(Tool::Refresh);
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 0);
    enter();
    EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "US_CODE"), (QStringList{"CLERK3", "STORE3"}));
    screen->resize(1024, 700);
    test::picture(*screen, "users-of-a-store");
    test::type(*screen, "OptionStore", "분");
    EXPECT_EQ(test::gridOf(*screen).lineCount(), 0);

    open("STORE3", UsersOf::Stores);
    EXPECT_EQ(test::column(*screen, "DBAdvGrid1", "US_CODE"), (QStringList{"CLERK3", "STORE3"}));
    EXPECT_FALSE(test::find(*screen, "OptionStore")->isVisible());
    test::picture(*screen, "users-of-own-store");
}

TEST_F(StoreUsers, ANewOneBelongsToTheStore)
{
    enter();
    EXPECT_EQ(test::captioned(*screen, first, 0).section('|', 0, 4),
              "구분 매장|사용자명 가점원|아이디 CLERK3|사용여부 Y|조회조건 기본");
    EXPECT_EQ(ask(R"(
        select concat(us_cls0, us_fran_or_store, store_nm,
                      (select count(*) from erp_user_store_mng m where m.us_idx = u.us_idx))
        from directory.erp_user u join directory.ecm_store_info on store_idx = us_store_idx where us_code = 'CLERK3')"),
              "STDU2분당점0");
}

TEST_F(StoreUsers, AreFoundByIdNameAndWhetherTheirStoreIsOpen)
{
    enter();
    test::asMaker("update directory.erp_user set us_telno = '02-3-4', us_cellphone = '011-5-6' where us_code "
                  "= 'CLERK3'");
    Company::open(ShowStoreUserListForm);
    test::type(*screen, "OptionID", "clerk\n");
    EXPECT_EQ(column("US_CODE"), "CLERK3");
    EXPECT_EQ(test::captioned(*screen, first, 0), "브랜드명 누리봄밥상|매장명 분당점|사용자명 가점원|아이디 "
                                                  "CLERK3|재직구분 재직|전화번호 02-3-4|개점 개점");
    test::type(*screen, "OptionID", "3\n");
    EXPECT_EQ(column("US_CODE"), "CLERK3|STORE3");
    test::type(*screen, "OptionID", "");
    test::type(*screen, "OptionUserName", "가점\n");
    EXPECT_EQ(column("US_CODE"), "CLERK3");
    test::choose(*screen, "OptionStoreOpen", "폐점");
    EXPECT_EQ(column("US_CODE"), "");
    EXPECT_EQ(said(), "");
}

TEST_F(StoreUsers, OthersAreNotEdited)
{
    const auto refuses = [&](const char* id) {
        const QString user = ask("select us_idx from directory.erp_user where us_code = :id", {{"id", id}});
        test::inDialog([&] { ShowUserEditor(user, GetStoreIdx()); },
                       [&](QWidget& editor) {
                           EXPECT_EQ(press("BtnOK", &editor), "화면을 닫고 다시 시도해주십시오.") << id;
                       });
    };
    refuses("MEMBER1");
    become("STORE3");
    refuses("STORE1");
}

TEST_F(Scopes, AreTheTickedStoresOnceTheyAreSaved)
{
    // A store that was opened after the user was entered.
    tenant().exec("delete from erp_user_store_mng where us_idx = :user and store_idx = 'I24010200003'",
                  {{"user", user_}});
    const QString everything = scope();
    inScope([&](QWidget& dialog) {
        EXPECT_FALSE(test::find(dialog, "BtnSelectAll")->isEnabled());
        test::click(dialog, "SelectType3");
        test::type(dialog, "SelectOption", "분당\n");
        EXPECT_EQ(test::captioned(dialog, "GridList", 0), "브랜드명 누리봄밥상|명칭 분당점");
        EXPECT_EQ(test::gridOf(dialog, "GridList").lineCount(), 1);
        test::click(dialog, "BtnSelectAll");
        EXPECT_EQ(test::column(dialog, "GridList", "SELECTED"), QStringList("선택"));
        test::click(dialog, "BtnSelect"); // the name served one search
        test::gridOf(dialog, "GridList").goTo({{"NM", "강남점"}});
        for (int click = 0; click < 3; ++click)
            test::doubleClick(dialog, "GridList", test::gridOf(dialog, "GridList").currentLine());
        EXPECT_EQ(test::gridOf(dialog, "GridList").currentRow()->text("selected"), "선택");
        EXPECT_EQ(test::column(dialog, "GridList", "SELECTED").count("선택"), 2);
        test::picture(dialog, "user-visibility");
        EXPECT_EQ(scope(), everything);
        test::click(dialog, "BtnOptionSave");
        test::click(dialog, "BtnClose");
    });
    EXPECT_EQ(scope(), "강남점 분당점");
    EXPECT_EQ(test::gridOf(*screen).currentRow()->text("us_ctrl_store_type_txt"), "매장별");
    EXPECT_EQ(said(), "");
}

TEST_F(Scopes, TickedBrandsDoNotCountUntilTheirKindIsSaved)
{
    limitToStores();
    inScope([](QWidget& dialog) {
        test::gridOf(dialog, "GridList").goTo(2);
        const QString current = test::cell(dialog, "GridList", 2, "NM");
        test::click(dialog, "BtnUnSelectAll");
        EXPECT_EQ(test::gridOf(dialog, "GridList").currentRow()->text("nm"), current);
        test::click(dialog, "SelectType2");
        test::doubleClick(dialog, "GridList", 0);
        EXPECT_EQ(test::column(dialog, "GridList", "SELECTED").join('|'), "선택|");
        test::picture(dialog, "user-visibility-brands");
        test::click(dialog, "BtnClose");
    });
    EXPECT_EQ(scope(), "");
    EXPECT_EQ(said(),
              "변경된 사항을 저장하지 않았습니다. 그래도 종료할까요?|이 조건으로 조회되는 매장이 없습니다.\n"
              "'조회조건 설정'에서 선택해주십시오.");
}

TEST_F(Scopes, AFailedTickIsTold)
{
    limitToStores();
    test::asMaker("alter table directory.erp_user add check (false) not valid; "
                  "alter table erp_user_store_mng add check (false) not valid");
    inScope([&](QWidget& dialog) {
        test::type(dialog, "SelectOption", "분당\n");
        test::doubleClick(dialog, "GridList", 0);
        EXPECT_EQ(said(), "작업에 실패하였습니다.");
        EXPECT_EQ(test::column(dialog, "GridList", "NM"), QStringList("분당점"))
            << "what was looked for stays";
        test::click(dialog, "BtnOptionSave");
        test::click(dialog, "BtnClose");
    });
    EXPECT_EQ(messages.last(), "작업에 실패하였습니다.");
}

TEST_F(Users, ALimitedOneCannotWidenItsOwnScope)
{
    const auto scope = [] { return ask("select count(*) from store_scope(:user)"); };
    for (const auto& [id, own] :
         {std::pair("HEADSTORE", "강남역점|분당점|홍대점"), {"HEADBRAND", "달보드레분식"}}) {
        open(id, UsersOf::HeadOffice);
        const QString before = scope();
        goTo(id);
        test::inDialog([&] { test::click(*screen, "BtnStoreMng"); },
                       [&](QWidget& dialog) {
                           EXPECT_EQ(test::column(dialog, "GridList", "NM").join('|'), own);
                           EXPECT_EQ(press("BtnOptionSave", &dialog), "") << "as it is";
                           for (const char* type : {"SelectType2", "SelectType1", "SelectType0"}) {
                               test::click(dialog, type);
                               if (test::gridOf(dialog, "GridList").lineCount() > 0)
                                   test::click(dialog, "BtnSelectAll");
                               test::click(dialog, "BtnOptionSave");
                               EXPECT_EQ(scope(), before) << id << ' ' << type;
                           }
                       });
        EXPECT_EQ(messages.last(), "권한이 없습니다.");
    }
    open("HEAD", UsersOf::HeadOffice); // who sees all stores
    goTo("HEAD");
    test::inDialog([&] { test::click(*screen, "BtnStoreMng"); },
                   [&](QWidget& dialog) {
                       test::click(dialog, "SelectType0");
                       EXPECT_EQ(press("BtnOptionSave", &dialog), "");
                   });
}

TEST_F(Scopes, ALimitWithoutTheRightEffectIsTold)
{
    const struct {
        int option;
        QList<const char*> pressed;
        QString told;
    } cases[]{{0, {"SelectType3", "BtnSelectAll"}, "이 조건은 대부분의 화면에 적용되지 않습니다."},
              {0, {"SelectType1"}, ""},
              {1, {"SelectType2"}, "이 조건으로 조회되는 매장이 없습니다."},
              {1, {"SelectType2", "BtnSelectAll"}, ""}};
    for (const auto& one : cases) {
        StoreBrandSelectOption.set(one.option);
        inScope([&](QWidget& dialog) {
            for (const char* button : one.pressed)
                test::click(dialog, button);
            test::click(dialog, "BtnOptionSave");
        });
        EXPECT_EQ(said().section('\n', 0, 0), one.told) << one.option << one.pressed.last();
    }
}

TEST_F(MenuRights, AreThoseOfTheUsersSide)
{
    forBothSides([](const QWidget& dialog) {
        EXPECT_FALSE(isOffered(dialog, "MENU_FRANGROUP_LOGIN")) << "only a group master has it";
        EXPECT_EQ(isOffered(dialog, "MENU_fmShopDeliveryCource"), !IsStoreLogin());
        EXPECT_EQ(isOffered(dialog, "MENU_fmBrandLogoManager1"), IsStoreLogin());
        EXPECT_FALSE(isOffered(dialog, "MENU_BOARD_POINT")) << "it was given up";
        EXPECT_FALSE(isOffered(dialog, "MENU_fmConfigSetup")) << "there is no such window here";
    });
}

TEST_F(MenuRights, AWithheldItemIsNotSeen)
{
    forBothSides([](const QWidget& dialog) {
        withhold("another item");
        ASSERT_TRUE(isSeen(usersOfStores));
        TRkOptionBox *group = box(dialog, stores), *item = box(dialog, usersOfStores);
        item->click();
        EXPECT_FALSE(isSeen(usersOfStores));
        EXPECT_TRUE(group->isChecked());
        EXPECT_EQ(group->text() + item->text(), "[ 매장 관리 ]매장 사용자 관리");
        item->click();
        EXPECT_TRUE(isSeen(usersOfStores));
    });
    EXPECT_EQ(
        ask("select count(*) from esc_admin where esc_user_idx = 'colleague' or esc_menu = 'another item'"),
        "3");
}

TEST_F(MenuRights, AnotherTabShowsThemAsTheyAreNow)
{
    forBothSides([](const QWidget& dialog) {
        const TRkOptionBox* item = box(dialog, usersOfStores);
        EXPECT_TRUE(item->isChecked());
        withhold(usersOfStores); // a colleague
        auto& tabs = *dialog.findChild<QTabWidget*>();
        tabs.setCurrentIndex(tabs.currentIndex() == 0);
        EXPECT_FALSE(item->isChecked());
    });
}

TEST_F(MenuRights, AGroupIsWithheldAndGivenWithItsItems)
{
    forBothSides([](const QWidget& dialog) {
        withhold(usersOfStores);
        withhold("MENU_fmLoginView"); // of another group
        TRkOptionBox *group = box(dialog, stores), *item = box(dialog, usersOfStores);
        group->click();
        EXPECT_FALSE(isSeen(stores));
        EXPECT_FALSE(item->isEnabled() || item->isChecked());
        group->click();
        EXPECT_TRUE(isSeen(usersOfStores));
        EXPECT_TRUE(item->isEnabled() && item->isChecked());
        EXPECT_FALSE(isSeen("MENU_fmLoginView") || box(dialog, "MENU_fmLoginView")->isChecked());
    });
}
