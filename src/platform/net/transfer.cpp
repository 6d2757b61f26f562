#include "platform/net/transfer.h"

#include "platform/waiting.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <utility>

namespace net {

Transfer::Transfer() : curl_(curl_easy_init()), runner_(curl_multi_init())
{
    if (!curl_ || !runner_) throw Error("libcurl does not start");
    reset();
}

Transfer::~Transfer()
{
    curl_multi_remove_handle(runner_, curl_);
    curl_easy_cleanup(curl_);
    curl_multi_cleanup(runner_);
}

void Transfer::reset()
{
    if (std::exchange(running_, false)) curl_multi_remove_handle(runner_, curl_);
    curl_easy_reset(curl_);
    *error_ = 0;
    reply_ = 0;
    lines_.clear();
    set(CURLOPT_NOSIGNAL, 1);
    set(CURLOPT_ERRORBUFFER, error_);
}

curl_off_t Transfer::get(CURLINFO info) const
{
    curl_off_t value = -1;
    curl_easy_getinfo(curl_, info, &value);
    return value;
}

void Transfer::converse()
{
    set(CURLOPT_PROXY, ""); // those of the web turn files into pages, and refuse mail
    // Greeting and login count as connecting, and may take their time. A host that doesn't answer at all is
    // given up after three seconds.
    set(CURLOPT_CONNECTTIMEOUT, 30);
    set(
        CURLOPT_SOCKOPTFUNCTION, +[](void*, curl_socket_t socket, curlsocktype) {
            const int repetitions = 1;
            setsockopt(socket, IPPROTO_TCP, TCP_SYNCNT, &repetitions, sizeof repetitions);
            return int(CURL_SOCKOPT_OK);
        });
    set(CURLOPT_HEADERDATA, this);
    set(
        CURLOPT_HEADERFUNCTION, +[](char* data, size_t size, size_t count, Transfer* self) {
            self->takeLine(QByteArray(data, qsizetype(size * count)));
            return size * count;
        });
}

void Transfer::takeLine(const QByteArray& line)
{
    const int number = line.left(3).toInt();
    if (number == 0 && lines_.isEmpty()) return; // libcurl's own
    lines_ += line;
    // "230-" is followed by further lines.
    if (number == 0 || line.mid(3, 1) != " ") return;
    const QByteArray text = std::exchange(lines_, {}).trimmed();
    if (number == 221) return; // the goodbye after a refusal
    reply_ = number;
    replyText_ = text;
}

bool Transfer::advance(int milliseconds)
{
    if (!std::exchange(running_, true)) curl_multi_add_handle(runner_, curl_);
    int active = 0, left = 0;
    curl_multi_poll(runner_, nullptr, 0, milliseconds, nullptr);
    curl_multi_perform(runner_, &active);
    if (active) return false;
    const CURLMsg* message = curl_multi_info_read(runner_, &left);
    result_ = message ? message->data.result : CURLE_FAILED_INIT;
    curl_multi_remove_handle(runner_, curl_);
    running_ = false;
    return true;
}

const char* Transfer::failure() const
{
    if (result_ == CURLE_OK) return nullptr;
    if (reply_ >= 400) return replyText_.constData();
    return *error_ ? error_ : curl_easy_strerror(result_);
}

void Transfer::perform()
{
    waiting::wait([this](int milliseconds) { return advance(milliseconds); });
    if (failure()) throw Error(failure());
}

} // namespace net
