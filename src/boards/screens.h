#pragma once

void ShowNoticeForm();
void ShowAsAcceptanceForm();
void ShowRequiryMngForm();
void ShowSurveyForm();
void ShowCustVoice1Form();
void ShowStoryBoardForm();
void ShowOpinionTypeMngForm();
void ShowOpinionBoardForm();
void ShowASBoardForm();
