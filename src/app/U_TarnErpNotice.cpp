// What the maker has to tell all installations, single franchises or single stores.
#include "app/screens.h"
#include "common/choices.h"
#include "common/files.h"
#include "common/lookups.h"
#include "common/pictures.h"
#include "platform/ui/desktop.h"
#include "screen/reports/report_windows.h"
#include "subjects/filters.h"

#include <QFormLayout>
#include <QLineEdit>
#include <QTextBrowser>

namespace {

// A store's own row decides before that of its franchise, and that before the notice itself.
constexpr auto validNotices = R"(
    select n.en_idx, n.reg_date, n.title_txt, n.note_txt,
           p.ftp_path_name1, p.ftp_path_name2, p.ftp_path_name3, p.ftp_path_name4, p.ftp_path_name5
    from directory.erp_notice n
    left join directory.erp_notice_add_file p using (en_idx),
    lateral (select bool_or(fran_store_all_type in ('A', 'F')) as for_office, max(store_all_yn) as for_stores
             from directory.erp_notice_list
             where en_idx = n.en_idx and gubun = '1' and franchise_idx = :franchise) f,
    lateral (select max(store_all_yn) as for_store from directory.erp_notice_list
             where en_idx = n.en_idx and gubun = '2' and store_idx = :own_store) s
    where n.vendor_idx = '타른홀트코드' and n.delete_yn = 'N' and n.use_yn = 'Y' and n.view_type in ('ALL', 'ERP')
      and (n.valid_use_yn is distinct from 'Y'
           or to_char(sysdate(), 'YYYY-MM-DD') between n.valid_start and n.valid_end)
      and (n.view_kind = :kind or :kind is null)
      and case when :own_store is null then f.for_office or n.all_yn = 'Y'
               else coalesce(s.for_store, f.for_stores, n.all_yn) = 'Y' end
    order by n.reg_date desc, n.en_idx desc)";

constexpr int pageWidth = 680;

void showNotice(QTextBrowser& page, const std::optional<db::Row>& notice)
{
    QStringList pictures;
    for (int i = 1; notice && i <= 5; ++i)
        if (const QString path = notice->text("ftp_path_name" + QByteArray::number(i)); !path.isEmpty())
            pictures += programFiles().address(path);
    page.setHtml(notice ? "<b>" + pane::lines(notice->text("title_txt")) + "</b><br>" +
                              pane::lines(notice->text("note_txt"))
                        : QString());
    AppendPictures(page, pictures, pageWidth);
}

QWidget* noticePane(grid::Grid& grid)
{
    auto* page = new QTextBrowser;
    page->setObjectName("WebBrowser1");
    pane::follow(grid, page, [page](const auto& notice) { showNotice(*page, notice); });
    page->setContextMenuPolicy(Qt::NoContextMenu);
    page->setMinimumWidth(pageWidth + 36);

    auto* title = new QLineEdit;
    title->setObjectName("EditTitle");
    title->setReadOnly(true);
    pane::follow(grid, title, [title](const auto& notice) {
        title->setText(notice ? notice->text("title_txt") : QString());
    });

    auto* both = new QWidget;
    auto* rows = new QFormLayout(both);
    rows->setContentsMargins({});
    rows->addRow("제목", title);
    rows->addRow(page);
    return both;
}

Report notices(const QString& viewKind)
{
    const Choices kinds = choicesOf(R"(select option_cd, option_nm from directory.system_option_list
                                       where option_type = 'ERP_NOTICE' order by option_seq)",
                                    {}, "선택");
    return {
        .name = "TfmTarnErpNotice",
        .title = "공지 안내",
        .filters = {filter::choice("kind", "OptionViewKind", "구분", kinds, viewKind)},
        .lists = {{
            .name = "DBAdvGrid1",
            .title = "목록",
            .columns = {{"reg_date", "등록날짜", grid::Day}, {"title_txt", "제목", grid::Text.wide(160)}},
            .statement = validNotices,
            .key = {"en_idx"},
            .pane = noticePane,
        }},
        .tools = Tool::Refresh,
        .search = "갱신",
        .fillsAtOnce = true,
        .searchedBy = {"kind"},
    };
}

} // namespace

int CountValidNotices(const QString& viewKind)
{
    try {
        return int(readRowsToShow(validNotices, {{"kind", viewKind}}).size());
    } catch (const db::Error& error) {
        qWarning("maker's notices: %s", error.what()); // the user has not asked for them
        return 0;
    }
}

void ShowMakerNotice(const QString& viewKind)
{
    ReportDialog(notices(viewKind), ui::windowInUse()).exec();
}
