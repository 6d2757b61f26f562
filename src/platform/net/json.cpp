#include "platform/net/json.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace net {

Json::Json(const QString& text)
    : text_(QJsonDocument(QJsonArray{text}).toJson(QJsonDocument::Compact).sliced(1).chopped(1))
{
}

Json Json::object(const Members& members)
{
    QByteArrayList parts;
    for (const auto& [name, value] : members)
        parts += Json(name).text_ + ':' + value.text_;
    Json json;
    json.text_ = '{' + parts.join(',') + '}';
    return json;
}

Json Json::array(const QList<Json>& elements)
{
    QByteArrayList parts;
    for (const Json& element : elements)
        parts += element.text_;
    Json json;
    json.text_ = '[' + parts.join(',') + ']';
    return json;
}

std::optional<QJsonObject> fetchObject(const Request& request)
{
    const QJsonDocument answer = QJsonDocument::fromJson(fetch(request));
    return answer.isObject() ? std::optional(answer.object()) : std::nullopt;
}

} // namespace net
