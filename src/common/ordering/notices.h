#pragma once

// What head office wants a store to read before it orders.
struct UnreadNotices {
    int notices = 0, requests = 0;
    explicit operator bool() const { return notices + requests > 0; }
};
UnreadNotices CountUnreadNotices();
