#pragma once
#include "ordering/links/accounting.h"

// Codes out of an iCUBE database. False, and nothing changed, when none was chosen.
namespace ordering::links {

// These two throw what the database says.
bool pickCompany(AccountingConnection& connection, QString& company, QString& division);
bool pickAccounts(AccountingConnection& connection, const QString& company, QString& purchases,
                  QString& sales);

// A division of the franchise's own company.
bool pickDivision(const DouzoneSettings& settings, QString& division);

} // namespace ordering::links
