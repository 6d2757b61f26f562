#include "common/rooms.h"

#include "customers/screens.h"

using namespace customers;

static const room::Windows windows{
    {"MENU_fmSmsSend", ShowSmsSendForm},
    {"MENU_fmSmsAutoSendSet", ShowSmsAutoSendSetForm},
    {"MENU_KAKAO_AL_SEND", ShowKakaoAlFrSendListForm},
    {"MENU_KAKAO_AL_MNG", ShowKakaoAlMngForm},
};
