#pragma once
#include "platform/net/error.h"

#include <curl/curl.h>
#include <QByteArray>

namespace net {

// A transfer by libcurl, or several one after the other. The certificate of a server is always checked.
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
    curl_off_t get(CURLINFO info) const;
    void perform(); // the windows live meanwhile

    // For servers that greet, ask for a login and answer in numbered lines: those for files and mail. What
    // they refuse is told in their own words.
    void converse();
    int reply() const { return reply_; } // the number of the last answer

    // For those who wait in a way of their own: works for at most so long, and says whether the end is there.
    bool advance(int milliseconds);
    const char* failure() const; // nothing after a success
    void resume() { curl_easy_pause(curl_, CURLPAUSE_CONT); }
    // Begins anew: without options, but with the connection to the server.
    void reset();

  private:
    void takeLine(const QByteArray& line);

    CURL* curl_;
    CURLM* runner_;
    bool running_ = false;
    CURLcode result_ = CURLE_OK;
    char error_[CURL_ERROR_SIZE] = {};
    int reply_ = 0;
    QByteArray replyText_, lines_; // the latter of a reply that isn't whole yet
};

// A list of texts as libcurl wants it.
struct TextList {
    ~TextList() { curl_slist_free_all(first); }
    void append(const QByteArray& text) { first = curl_slist_append(first, text); }
    curl_slist* first = nullptr;
};

} // namespace net
