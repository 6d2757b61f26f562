#pragma once
#include "platform/net/http.h"

#include <QJsonObject>

namespace net {

// A JSON text. Unlike Qt's, its objects keep their members in the order given.
class Json {
  public:
    using Members = QList<std::pair<const char*, Json>>;

    Json(const QString& text);
    Json(const char* text) : Json(QString(text)) {}
    Json(qint64 number) : text_(QByteArray::number(number)) {}
    static Json object(const Members& members);
    static Json array(const QList<Json>& elements);

    const QByteArray& text() const { return text_; }

  private:
    Json() = default;
    QByteArray text_;
};

// Nothing when the answer is no JSON object; throws Error when there is none.
std::optional<QJsonObject> fetchObject(const Request& request);

} // namespace net
