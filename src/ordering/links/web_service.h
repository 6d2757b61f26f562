#pragma once
#include <QString>

namespace links {

// Scheme and host of the maker's web services: shop, mail and payment pages. Empty, after a message, while
// the installation names none.
QString webService();

} // namespace links
