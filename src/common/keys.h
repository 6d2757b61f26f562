#pragma once
#include <QString>

// The next key of a sequence: prefix, day and number, such as "I25122600001". Without a connection the user
// is told and the key is empty.
QString GetSeqValue(const QString& prefix, const QString& sequence, int width = 5);

// The same from the schema of another member of the franchise group.
QString GetSeqValueViaLink(const QString& schema, const QString& prefix, const QString& sequence,
                           int width = 5);

// The same for rows of the directory; also empty when it fails.
QString GetNameServerLinkSeq(const QString& prefix, const QString& sequence, int width = 5);

QString NewGroupTempIdx();
QString NewPosEtcSaleWorkIdx();
