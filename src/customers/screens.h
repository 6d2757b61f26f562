#pragma once

class ReportScreen;

namespace customers {

void ShowSmsSendForm();
ReportScreen* ShowSmsAutoSendSetForm();
ReportScreen* ShowKakaoAlMngForm();
ReportScreen* ShowKakaoAlFrSendListForm();

} // namespace customers
