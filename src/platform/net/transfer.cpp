#include "platform/net/transfer.h"

#include "platform/waiting.h"

namespace net {

Transfer::Transfer() : curl_(curl_easy_init()), runner_(curl_multi_init())
{
    if (!curl_ || !runner_) throw Error("libcurl does not start");
    set(CURLOPT_NOSIGNAL, 1);
    set(CURLOPT_ERRORBUFFER, error_);
}

Transfer::~Transfer()
{
    curl_multi_remove_handle(runner_, curl_);
    curl_easy_cleanup(curl_);
    curl_multi_cleanup(runner_);
}

void Transfer::perform()
{
    curl_multi_add_handle(runner_, curl_);
    waiting::wait([this](int milliseconds) {
        int running = 0;
        curl_multi_perform(runner_, &running);
        if (running) curl_multi_poll(runner_, nullptr, 0, milliseconds, nullptr);
        return running == 0;
    });
    int left = 0;
    const CURLMsg* message = curl_multi_info_read(runner_, &left);
    const CURLcode result = message ? message->data.result : CURLE_FAILED_INIT;
    if (result != CURLE_OK) throw Error(*error_ ? error_ : curl_easy_strerror(result));
}

} // namespace net
