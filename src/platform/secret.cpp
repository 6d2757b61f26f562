#include "platform/secret.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QMessageAuthenticationCode>
#include <QRandomGenerator>
#include <QSaveFile>
#include <QStandardPaths>

namespace {

constexpr auto mark = "protected:";
constexpr int saltSize = 16, sealSize = 32;

QByteArray random(int size)
{
    QByteArray bytes(size, 0);
    for (char& byte : bytes)
        byte = char(QRandomGenerator::system()->generate());
    return bytes;
}

QByteArray key()
{
    const QDir folder(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/darevodu");
    QFile file(folder.filePath("key"));
    if (file.open(QFile::ReadOnly)) {
        if (const QByteArray stored = file.readAll(); stored.size() == 32) return stored;
        file.close();
    }
    const QByteArray fresh = random(32);
    folder.mkpath(".");
    // Nobody else may read it, not even before the first byte is written.
    QSaveFile save(file.fileName());
    if (!save.open(QFile::WriteOnly)) return {};
    save.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
    save.write(fresh);
    return save.commit() ? fresh : QByteArray();
}

QByteArray mac(const QByteArray& key, const QByteArray& message)
{
    return QMessageAuthenticationCode::hash(message, key, QCryptographicHash::Sha256);
}

// Counter mode: the n-th block of the text is mixed with the n-th code of key and salt.
QByteArray mixed(const QByteArray& key, const QByteArray& salt, QByteArray text)
{
    for (int block = 0; block * 32 < text.size(); ++block) {
        const QByteArray code = mac(key, "text" + salt + QByteArray::number(block));
        for (int i = 0; i < 32 && block * 32 + i < text.size(); ++i)
            text[block * 32 + i] = char(text[block * 32 + i] ^ code[i]);
    }
    return text;
}

QString sealed(const QString& text, const QByteArray& secret)
{
    if (text.isEmpty() || secret.isEmpty()) return {};
    const QByteArray salt = random(saltSize), body = salt + mixed(secret, salt, text.toUtf8());
    return mark + QString::fromLatin1((mac(secret, "seal" + body) + body).toBase64());
}

QString opened(const QString& text, const QByteArray& secret)
{
    if (!text.startsWith(mark)) return text;
    const QByteArray all = QByteArray::fromBase64(text.sliced(strlen(mark)).toLatin1());
    if (all.size() < sealSize + saltSize) return {};
    const QByteArray body = all.sliced(sealSize);
    if (mac(secret, "seal" + body) != all.first(sealSize)) return {};
    return QString::fromUtf8(mixed(secret, body.first(saltSize), body.sliced(saltSize)));
}

} // namespace

QString protect(const QString& text)
{
    return sealed(text, key());
}

QString unprotect(const QString& text)
{
    return text.startsWith(mark) ? opened(text, key()) : text;
}

QString encrypt(const QString& text, const QString& key)
{
    return sealed(text, key.toUtf8());
}

QString decrypt(const QString& text, const QString& key)
{
    return opened(text, key.toUtf8());
}
