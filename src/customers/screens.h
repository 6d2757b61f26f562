#pragma once

class ReportScreen;

void ShowSmsSendForm();
ReportScreen* ShowSmsAutoSendSetForm();
ReportScreen* ShowKakaoAlMngForm();
ReportScreen* ShowKakaoAlFrSendListForm();
