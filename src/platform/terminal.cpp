#include "platform/terminal.h"

#include <iostream>

#ifdef Q_OS_WIN
#include <io.h>
#include <windows.h>
#else
#include <termios.h>
#include <unistd.h>
#endif

namespace {

// Typed characters stay invisible as long as it lives.
struct Silence {
#ifdef Q_OS_WIN
    HANDLE input = GetStdHandle(STD_INPUT_HANDLE);
    DWORD before = 0;
    bool isTerminal = GetConsoleMode(input, &before);
    Silence()
    {
        if (isTerminal) SetConsoleMode(input, before & ~ENABLE_ECHO_INPUT);
    }
    ~Silence()
    {
        if (isTerminal) SetConsoleMode(input, before);
    }
#else
    termios before{};
    bool isTerminal = ::tcgetattr(STDIN_FILENO, &before) == 0;
    Silence()
    {
        termios silent = before;
        silent.c_lflag &= ~tcflag_t(ECHO);
        if (isTerminal) ::tcsetattr(STDIN_FILENO, TCSAFLUSH, &silent);
    }
    ~Silence()
    {
        if (isTerminal) ::tcsetattr(STDIN_FILENO, TCSAFLUSH, &before);
    }
#endif
};

} // namespace

QString askSecret(const QString& question)
{
    std::string line;
    const Silence silence;
    if (silence.isTerminal) std::cerr << question.toStdString() << ": " << std::flush;
    std::getline(std::cin, line);
    if (silence.isTerminal) std::cerr << std::endl;
    return QString::fromStdString(line);
}
