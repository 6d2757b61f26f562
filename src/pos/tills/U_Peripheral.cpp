// The devices at the tills of a store. Their `pos_no` numbers the device; the till is `pos_gb`.
#include "pos/tills/screens.h"
#include "pos/tills/words.h"

#include "common/dm.h"
#include "common/lookups.h"
#include "components/machine.h"
#include "platform/ui/message.h"

namespace pos::tills {

namespace {

const QByteArray devices = R"(
    select p.*, dvc_no, dvc_nm, dvcm_no, dvcm_nm, dvco_dvc_cd, kind_nm
    from ss_peripheral p
    join ss_device_config c on c.store_idx = p.store_idx and dvcc_no = dvc_config
    join ss_device_model m on m.store_idx = p.store_idx and dvcm_no = dvcc_dvcm_no
    join ss_device d on d.store_idx = p.store_idx and dvc_no = dvcm_dvc_no
    join ss_device_option o on o.store_idx = p.store_idx and dvco_no = dvcc_dvco_no
    join bf_kind k on k.store_idx = p.store_idx and kind_cd = dvc_kind
    where p.store_idx = :owner)";
const QByteArray allDevices = devices + " order by pos_seq", oneDevice = devices + " and pos_no = :pos_no";

Field::Offer offer(const char* statement)
{
    return [statement](const Form& form) { return form.choicesOf(statement, "선택하세요"); };
}

bool hasNoPort(const Form& form)
{
    return std::ranges::none_of(form.choices("dvc_config"), [&](const Choice& connection) {
        return connection.code == form.value("dvc_config") &&
               connection.text.startsWith("PORT;", Qt::CaseInsensitive);
    });
}

Choices orNone(const QStringList& values)
{
    Choices choices{{"", ""}};
    for (const QString& value : values)
        choices += {value, value};
    return choices;
}

QList<Field> deviceFields()
{
    const auto chooseAnew = [](Form& form) {
        form.setValue("dvcm_no", {});
        form.setValue("dvc_kind", {});
    };
    return {givenCode("pos_no", "No."),
            Field("pos_gb", "POS구분")
                .offering(offer("select pos_no, pos_no from ss_master where store_idx = :owner order by 1"))
                .onChange(chooseAnew),
            Field("dvc_no", "주변장치")
                .apart()
                .offering(
                    offer("select dvc_no, dvc_nm from ss_device where store_idx = :owner order by dvc_seq")),
            Field("dvcm_no", "모델명").apart().after("dvc_no", offer(R"(
                select dvcm_no, dvcm_nm from ss_device_model where store_idx = :owner and dvcm_dvc_no = :dvc_no order by 2)")),
            Field("dvc_config", "연결방식").together("connection").after("dvcm_no", offer(R"(
                select dvcc_no, concat(dvco_dvc_cd, ';', dvco_nm) from ss_device_config join ss_device_option using (store_idx)
                where store_idx = :owner and dvcc_dvcm_no = :dvcm_no and dvco_no = dvcc_dvco_no
                order by dvco_dvc_cd, dvco_nm)")),
            Field("port_no", "포트", orNone(TRkComport::GetPortList1(12)))
                .together("connection")
                .closedWhen(hasNoPort)
                .unit("(가상포트확인)"),
            Field("port_rate", "속도", orNone(TRkComport::GetBaudRateList()))
                .together("connection")
                .closedWhen(hasNoPort)
                .unit("(9600)"),
            Field("dvc_kind", "출력").after("dvc_no", offer(R"(
                select kind_cd, kind_nm from bf_kind join ss_device using (store_idx)
                where store_idx = :owner and dvc_no = :dvc_no and kind_gb = dvc_cd order by kind_seq)")),
            Field("use_yn", "사용여부", Choices{{"Y", "Y"}, {"N", "N"}}),
            Field("peripheral_nm", "설명", 30)};
}

QList<Check> deviceChecks()
{
    return {required("pos_gb", "POS구분을 선택해 주십시오."),
            required("dvc_no", "주변장치를 선택해 주십시오."),
            required("dvcm_no", "모델명을 선택해 주십시오."),
            required("dvc_config", "연결방식을 선택해 주십시오."),
            required("port_no", "포트를 선택해 주십시오."),
            required("port_rate", "속도를 선택해 주십시오."),
            required("dvc_kind", "출력을 선택해 주십시오."),
            required("peripheral_nm", "설명을 확인해 주십시오."),
            unique("peripheral_nm", "자료가 이미 존재합니다.", R"(
                select from ss_peripheral
                where store_idx = :owner and pos_gb = :pos_gb and dvc_config = :dvc_config and dvc_kind = :dvc_kind
                  and peripheral_nm = :peripheral_nm and pos_no is distinct from :pos_no)")};
}

QString editDevice(ReportScreen& screen, const std::optional<db::Row>& row)
{
    Stored stored = tillRows("ss_peripheral", "pos_no");
    stored.alsoSave = [](const Form& form) {
        if (hasNoPort(form) && valueIn(form.values(), "dvc_config"))
            form.exec("update ss_peripheral set port_no = null, port_rate = null where store_idx = :owner "
                      "and pos_no = :pos_no");
    };
    return editTillRow({.name = "TfmPeripheralDetail",
                        .title = "주변기기셋팅",
                        .stored = stored,
                        .fields = deviceFields(),
                        .checks = deviceChecks(),
                        .statement = oneDevice.constData(),
                        .texts = {"신규등록에 성공하였습니다.", "신규등록에 실패하였습니다.",
                                  "수정에 성공하였습니다.", "수정에 실패하였습니다."},
                        .staysOpen = true},
                       row ? row->text("pos_no") : QString(), {{"owner", screen.valueOf("owner")}});
}

// A new printer begins without goods, also in the place of this one.
bool mayRemove(ReportScreen&, const db::Row& device)
{
    const int goods =
        ExecScalarInt(R"(
        select count(*) from ss_device_link l join tst_name n using (store_idx) join pi_master g using (store_idx)
        where store_idx = :store_idx and field_posno = :pos_no and to_jsonb(l) ->> lower(fieldname) = '1'
          and prod_cd = prodcd and virtual = 'N' and g.use_yn = 'Y')",
                      {{"store_idx", device.text("store_idx")}, {"pos_no", device.text("pos_no")}});
    const QString links =
        goods < 1 ? QString()
                  : QString("상품 %1건이 이 프린터로 인쇄됩니다.\r새 프린터는 '상품별인쇄설정 관리'에서 "
                            "다시 선택해야 합니다.\r")
                        .arg(goods);
    return agrees(links + "삭제하시겠습니까?");
}

void editCurrent(ReportScreen& screen)
{
    if (const auto row = screen.rowWanted(0, "수정할 자료가 없습니다.")) screen.edit(0, row);
}

Action moveButton(const char* name, const QString& caption, int step)
{
    return {name, caption, gated([step](ReportScreen& screen) {
                const auto row = screen.rowWanted();
                if (!row || !screen.grid().model().isData(screen.grid().currentLine() + step)) return;
                const QString owner = row->text("store_idx");
                const auto swap = [&] {
                    tenant().exec("select move_place('ss_peripheral', 'pos_seq', :step, array['store_idx', "
                                  ":owner], array['pos_no', :device])",
                                  {{"step", step}, {"owner", owner}, {"device", row->text("pos_no")}});
                };
                if (writeFor(owner, "수정 작업에 실패하였습니다.", swap)) screen.refresh();
            })};
}

} // namespace

void ShowPeripheralForm()
{
    showReport({
        .name = "TfmPeripheral",
        .title = "주변기기설정",
        .filters = {filter::owner()},
        .lists = {{.name = "DBAdvGrid1",
                   .columns = {{"pos_gb", "POS구분", grid::Centre},
                               grid::Column("dvc_nm", "주변장치").width(149),
                               {"dvcm_nm", "모델명"},
                               {"dvco_dvc_cd", "연결방식", grid::Centre},
                               {"port_no", "장치", grid::Centre},
                               {"kind_nm", "출력"},
                               grid::Column("peripheral_nm", "설명").width(220)},
                   .statement = allDevices.constData(),
                   .key = {"pos_no"},
                   .fixedOrder = true,
                   .edit = editDevice,
                   .remove =
                       Removal{.statement =
                                   "delete from ss_peripheral where store_idx = :owner and pos_no = :pos_no",
                               .question = {},
                               .done = "삭제에 성공하였습니다.",
                               .nothing = "삭제할 자료가 없습니다.",
                               .check = mayRemove}}},
        .actions = {moveButton("BtnUp", "▲", -1), moveButton("BtnDown", "▼", 1)},
        .tools = Tool::New | Tool::Refresh | Tool::Save | Tool::Delete,
        .commands = {{Tool::Save, gated(editCurrent)},
                     {Tool::Delete, gated([](ReportScreen& screen) { screen.remove(); })}},
        .fillsAtOnce = true,
        .searchedBy = {"owner"},
    });
}

} // namespace pos::tills
