#pragma once
#include <stdexcept>

namespace net {

// What the server or the network said.
class Error : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

} // namespace net
