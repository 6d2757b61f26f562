#pragma once
#include "common/choice.h"

// Look-ups of messenger notices in the message service. The choices are for `FillCombo` and filters.

Choices kakaoYearChoices(); // that have a log; "선택" alone when none has
Choices kakaoLargeChoices(const QString& first = {});
Choices kakaoMiddleChoices(const QString& large, const QString& first = {});
Choices kakaoMasterChoices(const QString& middle = {},
                           const QString& first = {}); // of all classes without one
Choices kakaoSenderChoices(const QString& first = {});

// The command of the tills; "" when unknown.
QString GetKakaoTemplateCode(const QString& master);
QString GetKakaoMiddleTemplateCode(const QString& middle);

// Each month has a log table of its own; months read "01" to "12".
int KakaoTableExists(const QString& year, const QString& firstMonth, const QString& lastMonth);
// The rows of these tables, as a statement to select from; empty when there is none.
QByteArray BuildKakaoHistorySql(const QString& year, const QString& firstMonth, const QString& lastMonth);

// The next key of the message service, as `GetSeqValue` gives those of the tenant.
QString GetSmsDbSeq(const QString& prefix, const QString& sequence, int width = 5);
