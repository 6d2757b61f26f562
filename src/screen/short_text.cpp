#include "screen/short_text.h"

#include "screen/subjects.h"

#include <QLineEdit>

MakeFilter filter::shortText(const QByteArray& name, const char* object, const QString& label, int limit)
{
    return [make = text(name, object, label), limit](FilterBar& bar) {
        Filter* box = make(bar);
        box->findChild<QLineEdit*>()->setMaxLength(limit);
        return box;
    };
}
