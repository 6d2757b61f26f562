// The library of the virtual-account service together with the service. BANK_MOOD says how that answers, and
// every telegram is added to the file BANK_LOG as a line, and the end of a connection.
#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <string>

namespace {

std::string received, toSend;

// Calls fail out of their order.
enum Step { Loaded, Started, Connected, Configured, KeySent, Open } step;

bool follows(Step before)
{
    if (step != before) return false;
    step = Step(before + 1);
    return true;
}

void note(const std::string& line)
{
    std::ofstream(std::getenv("BANK_LOG"), std::ios::app) << line << '\n';
}

std::string turned(std::string text)
{
    std::ranges::reverse(text);
    return text;
}

void answer(const std::string& text)
{
    toSend += std::string{4, char(text.size() / 256), char(text.size() % 256)} + turned(text);
}

void serve(std::string telegram)
{
    const std::string mood = std::getenv("BANK_MOOD"), record(120, ' ');
    note(telegram);
    if (telegram[0] == 'S')
        return answer(mood == "locked" ? telegram.replace(42, 6, "locked") : telegram.replace(37, 1, "Y"));
    if (telegram[0] != 'R') return;
    if (mood == "silent") return;
    if (mood == "mutters") return answer("R");
    if (mood == "refuses") return answer(telegram.replace(16, 12, "N0042refused"));
    answer(telegram.replace(16, 1, "Y"));
    if (mood == "has none") return answer(record);
    if (mood == "endless") answer(std::string(2000, '1'));
    const bool isRenamed = mood == "knows another name";
    if (mood != "accepts" && mood != "breaks off late" && !isRenamed) return;
    if (isRenamed) telegram.replace(102, 20, "Kim" + std::string(17, ' '));
    answer(std::string(record).replace(16, 1, "1"));
    answer(std::string(record).replace(36, 36, "88" + telegram.substr(102, 20) + "56200000000001"));
    if (mood != "breaks off late") answer(record);
}

} // namespace

extern "C" {

int XC_CLNTSOCK_INIT()
{
    received.clear();
    toSend.clear();
    step = Started;
    return 0;
}

int XC_CONNECT(const char* host, int port, int)
{
    const std::string place = host + std::to_string(port);
    return (place == "test16000" || place == "live26000") && follows(Started) ? 7 : -1;
}

int XC_INIT(int, const char* configuration, int)
{
    return std::ifstream(configuration) && follows(Connected) ? 0 : -1;
}

int XC_ENCODE(int, char* output, int* length, const char* input, int size, int, int, int kind)
{
    if (kind == 10 ? !follows(Configured) : step != Open) return -1;
    return *length = int((kind == 10 ? "key" : turned({input, size_t(size)})).copy(output, 1025));
}

int XC_DECODE(int, char* output, int* length, const char* input, int size, int, int)
{
    if (!output) return follows(KeySent) ? 0 : -1;
    return *length = int(turned({input, size_t(size)}).copy(output, 1025));
}

int XC_SEND(int, const char* bytes, int size)
{
    received.append(bytes, size_t(size));
    if (received.size() == 3) return size;
    received[0] == 3 ? answer("key") : serve(turned(received.substr(3)));
    received.clear();
    return size;
}

// In small pieces.
int XC_RECV(int, char* bytes, int size)
{
    const size_t count = toSend.copy(bytes, size_t(std::min(size, 50)));
    toSend.erase(0, count);
    return int(count);
}

int XC_CLOSESOCK(int)
{
    note("closed");
    return 0;
}
}
