#pragma once
#include "platform/print/document.h"

#include <QStringList>

namespace printing {

// The printers of this workstation; there may be none.
QStringList printerNames();
QString defaultPrinter();

// False when the printer isn't there or doesn't take the job.
bool send(const Document& document, const QString& printer, int copies = 1);

// From now on these are the printers, and every job becomes a PDF file in the folder, named after its title
// and number: for tests. Without a folder the real ones are back.
void divertJobs(const QString& folder, const QStringList& printers, int dotsPerInch = 0);

} // namespace printing
