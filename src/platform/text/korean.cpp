#include "platform/text/korean.h"

#include <iconv.h>

namespace korean {

namespace {

struct Converter {
    Converter(const char* to, const char* from) : handle(iconv_open(to, from)) {}
    ~Converter()
    {
        if (handle != iconv_t(-1)) iconv_close(handle);
    }
    QByteArray convert(QByteArray source) const;

    const iconv_t handle;
};

QByteArray Converter::convert(QByteArray source) const
{
    // Two bytes of Hangul are three in UTF-8.
    QByteArray result(source.size() * 2, Qt::Uninitialized);
    char* in = source.data();
    char* out = result.data();
    size_t inLeft = size_t(source.size()), outLeft = size_t(result.size());
    while (inLeft > 0 && iconv(handle, &in, &inLeft, &out, &outLeft) == size_t(-1)) {
        *out++ = '?';
        --outLeft;
        do {
            ++in;
            --inLeft;
        } while (inLeft > 0 && (*in & 0xC0) == 0x80);
    }
    result.truncate(out - result.data());
    return result;
}

// The end of the character that starts at `at`.
qsizetype characterEnd(const QString& text, qsizetype at)
{
    const bool pair = text[at].isHighSurrogate() && at + 1 < text.size() && text[at + 1].isLowSurrogate();
    return at + (pair ? 2 : 1);
}

// The end of a line that starts at `from`: at least one character, however small `bytes` is.
qsizetype lineEnd(const QString& text, qsizetype from, int bytes)
{
    qsizetype end = characterEnd(text, from);
    int used = length(text.sliced(from, end - from));
    while (end < text.size()) {
        const qsizetype next = characterEnd(text, end);
        used += length(text.sliced(end, next - end));
        if (used > bytes) break;
        end = next;
    }
    return end;
}

} // namespace

QByteArray encoded(const QString& text)
{
    static thread_local const Converter converter("CP949", "UTF-8");
    return converter.convert(text.toUtf8());
}

QString decoded(const QByteArray& text)
{
    static thread_local const Converter converter("UTF-8", "CP949");
    return QString::fromUtf8(converter.convert(text));
}

QString left(const QString& text, int bytes)
{
    if (text.isEmpty()) return text;
    const qsizetype end = lineEnd(text, 0, bytes);
    return length(text.first(end)) <= bytes ? text.first(end) : QString();
}

QString wrapped(const QString& text, int bytes)
{
    QString lines;
    for (qsizetype at = 0; at < text.size();) {
        const qsizetype end = lineEnd(text, at, bytes);
        if (at > 0) lines += u'\n';
        lines += QStringView(text).sliced(at, end - at);
        at = end;
    }
    return lines;
}

} // namespace korean
