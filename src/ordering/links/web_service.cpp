#include "ordering/links/web_service.h"

#include "common/dm.h"
#include "platform/ui/message.h"

QString links::webService()
{
    QString address = GetInstallationSetting("WEB_SERVICE_ADDRESS").trimmed();
    if (address.endsWith('/')) address.chop(1);
    if (address.isEmpty()) ShowMsg("웹 서비스 주소(WEB_SERVICE_ADDRESS)가 설정되지 않았습니다.");
    return address;
}
