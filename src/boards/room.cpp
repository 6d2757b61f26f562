#include "common/rooms.h"

#include "boards/screens.h"

static const room::Windows windows{
    {"MENU_fmNotice", ShowNoticeForm},
    {"MENU_fmAsAcceptance", ShowAsAcceptanceForm},
    {"MENU_fmRequiryMng", ShowRequiryMngForm},
    {"N26", ShowSurveyForm},
    {"MENU_CUST_VOICE", ShowCustVoice1Form},
    {"MENU_STORYBOARD", ShowStoryBoardForm},

    {"MENU_fmOpinionTypeMng", ShowOpinionTypeMngForm},
    {"MENU_fmOpinionBoard", ShowOpinionBoardForm},
    {"MENU_fmASBoard", ShowASBoardForm},
};
