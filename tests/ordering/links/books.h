#pragma once
#include "links_fixture.h"

// An accounting database on the server of the tests, with a login of the same name. All tests of the program
// share it.
struct Books {
    static Books& emptied()
    {
        static Books books;
        books.session.script("truncate fi_adocu; alter table fi_adocu drop constraint if exists closed");
        return books;
    }
    Books()
    {
        admin.open(test::server("postgres"));
        admin.script("select pg_advisory_lock(2)"); // the server has one database of that name
        drop();
        admin.script(R"(create role "NEOE" login)");
        admin.script(R"(create database "NEOE" owner "NEOE")");
        db::Server own = test::server("NEOE");
        own.user = "NEOE";
        session.open(own);
        session.script(R"(
            create table za_company_riduvi (co_cd, co_nm, fr_dt, to_dt) as values ('1000', '누리봄 ', '20240101', '20241231'), ('2000', '달보', '', '');
            create table za_div_riduvi (co_cd, div_cd, div_nm, reg_nb, ceo_nm) as
            values ('1000', '1001', '강남', '1234567890', '김'), ('1000', '1009', '역삼', '2234567890', '이'), ('2000', '1009', '남', null, null);
            create table za_acct_riduvi (co_cd, acct_cd, acct_nm, group_cd, drcr_fg) as
            values ('1000', '10100', '현금', '1110', '1'), ('1000', '10800', '외상', '1110', '1'), ('1000', '40100', '상품', '4110', '2'), ('1000', '40150', '제품', '4110', '2'),
                   ('1000', '10300', '예금', '1110', '1'),
                   ('1000', '10200', '대손', '1110', '2'), ('1000', '10500', '이자', '9110', '1'), ('2000', '10400', '당좌', '1110', '1'),
                   ('1000', '40200', '할인', '4110', '1'), ('1000', '40300', '잡손', '9110', '2'), ('2000', '40400', '제품', '4110', '2');
            create table fi_adocu (row_no integer, no_doline integer, amt numeric(19, 4), am_taxstd numeric, am_addtax numeric,
                                   am_supply1 numeric, am_tax1 numeric, nm_mngd5 numeric, nm_mngd6 numeric))");
        session.script(
            "alter table fi_adocu add " +
            QByteArray(
                "row_id no_docu cd_company cd_wdept id_write cd_pc cd_docu dt_acct st_docu nm_pumm dt_write "
                "no_tax tp_drcr cd_acct cd_partner nm_partner cd_mngd1 nm_mngd1 tp_job cls_job nm_ceo "
                "nm_note dt_start tp_tax no_company st_tax cd_bizarea md_tax1 cd_mngd2 nm_mngd2 cd_mngd3 "
                "nm_mngd3 cd_mngd4 nm_mngd4 nm_mngd7 jeonjasend15_yn")
                .replace(" ", " varchar(100) not null, add ") +
            " varchar(100) not null");
    }
    ~Books()
    {
        session.close();
        drop();
    }
    void drop()
    {
        admin.script(R"(drop database if exists "NEOE" with (force))");
        admin.script(R"(drop role if exists "NEOE")");
    }
    const QString host = test::server("NEOE").host, port = QString::number(test::server("NEOE").port);
    db::Session admin, session;
};

inline const QString booksPassword = "a;b}c=d";
