#include "platform/net/transfer.h"

#include "platform/waiting.h"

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
    set(CURLOPT_NOSIGNAL, 1);
    set(CURLOPT_ERRORBUFFER, error_);
}

curl_off_t Transfer::get(CURLINFO info) const
{
    curl_off_t value = -1;
    curl_easy_getinfo(curl_, info, &value);
    return value;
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
    return *error_ ? error_ : curl_easy_strerror(result_);
}

void Transfer::perform()
{
    waiting::wait([this](int milliseconds) { return advance(milliseconds); });
    if (failure()) throw Error(failure());
}

} // namespace net
