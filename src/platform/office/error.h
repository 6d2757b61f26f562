#pragma once
#include <QString>
#include <stdexcept>

namespace office {

// A workbook that could not be written or read. message() is for the user.
class Error : public std::runtime_error {
  public:
    explicit Error(const QString& message) : std::runtime_error(message.toStdString()), message_(message) {}
    const QString& message() const { return message_; }

  private:
    QString message_;
};

} // namespace office
