#include "common/messenger.h"

#include "common/choices.h"
#include "common/keys.h"
#include "common/lookups.h"

Choices kakaoYearChoices()
{
    const Choices years = choicesOf(
        "select year_list, year_list from directory.view_kakao_table_year_list order by year_list desc");
    return years.isEmpty() ? Choices{{"", "선택"}} : years;
}

Choices kakaoLargeChoices(const QString& first)
{
    return choicesOf("select large_idx, large_name from message.kakao_al_large order by seq, large_idx", {},
                     first);
}

Choices kakaoMiddleChoices(const QString& large, const QString& first)
{
    return choicesOf(R"(select middle_idx, middle_name from message.kakao_al_middle
        where large_idx = :large order by seq, middle_idx)",
                     {{"large", large}}, first);
}

Choices kakaoMasterChoices(const QString& middle, const QString& first)
{
    return choicesOf(R"(select e.master_idx, concat(l.large_name, ' : ', m.middle_name, ' : ', e.note)
        from message.kakao_al_master e join message.kakao_al_template t using (template_idx)
        left join message.kakao_al_large l on l.large_idx = t.large_idx
        left join message.kakao_al_middle m on m.middle_idx = t.middle_idx
        where (t.middle_idx = :middle or :middle is null)
        order by l.seq, m.seq, e.note, e.master_idx)",
                     {{"middle", middle}}, first);
}

Choices kakaoSenderChoices(const QString& first)
{
    return choicesOf(
        "select plus_friend_idx, plus_friend_id from message.kakao_al_plus_friend order by plus_friend_id",
        {}, first);
}

QString GetKakaoTemplateCode(const QString& master)
{
    return LookupFieldValue(R"(select m.template_code
        from message.kakao_al_master e join message.kakao_al_template t using (template_idx)
        join message.kakao_al_middle m using (middle_idx) where e.master_idx = :master)",
                            {{"master", master}});
}

QString GetKakaoMiddleTemplateCode(const QString& middle)
{
    return LookupFieldValue("select template_code from message.kakao_al_middle where middle_idx = :middle",
                            {{"middle", middle}});
}

static db::Rows logTables(const QString& year, const QString& firstMonth, const QString& lastMonth)
{
    return readRows(R"(select quote_ident(kakao_name) as name from directory.view_kakao_table_list
        where year_month between :first and :last order by kakao_name)",
                    {{"first", year + firstMonth}, {"last", year + lastMonth}});
}

int KakaoTableExists(const QString& year, const QString& firstMonth, const QString& lastMonth)
{
    return logTables(year, firstMonth, lastMonth).size();
}

QByteArray BuildKakaoHistorySql(const QString& year, const QString& firstMonth, const QString& lastMonth)
{
    QStringList selects;
    for (const db::Row& table : logTables(year, firstMonth, lastMonth))
        selects += "select * from message." + table.text("name");
    return selects.join("\nunion all ").toUtf8();
}

QString GetSmsDbSeq(const QString& prefix, const QString& sequence, int width)
{
    return GetSeqValueViaLink("message", prefix, sequence, width);
}
