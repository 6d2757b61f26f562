#pragma once
#include "platform/net/error.h"

#include <curl/curl.h>
#include <QByteArray>

namespace net {

// One transfer by libcurl. The windows live while it runs, and the certificate of a server is always checked.
class Transfer {
  public:
    Transfer();
    ~Transfer();
    Transfer(const Transfer&) = delete;

    void set(CURLoption option, long value) { curl_easy_setopt(curl_, option, value); }
    void set(CURLoption option, const QByteArray& text) { curl_easy_setopt(curl_, option, text.constData()); }
    template<class T>
    void set(CURLoption option, T* pointer)
    {
        curl_easy_setopt(curl_, option, pointer);
    }
    void perform();

  private:
    CURL* curl_;
    CURLM* runner_;
    char error_[CURL_ERROR_SIZE] = {};
};

// A list of texts as libcurl wants it.
struct TextList {
    ~TextList() { curl_slist_free_all(first); }
    void append(const QByteArray& text) { first = curl_slist_append(first, text); }
    curl_slist* first = nullptr;
};

} // namespace net
