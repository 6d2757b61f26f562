#include "platform/secret.h"

#include "platform/folders.h"

#include <QDir>
#include <QFile>
#include <QSaveFile>
#include <QStandardPaths>
#include <sodium.h>

namespace {

[[maybe_unused]] const int ready = sodium_init();
constexpr auto mark = "protected:";
constexpr int nonceSize = crypto_secretbox_NONCEBYTES, keySize = crypto_secretbox_KEYBYTES;

unsigned char* bytes(QByteArray& array)
{
    return reinterpret_cast<unsigned char*>(array.data());
}

const unsigned char* bytes(const QByteArray& array)
{
    return reinterpret_cast<const unsigned char*>(array.data());
}

QByteArray random(int size)
{
    QByteArray random(size, 0);
    randombytes_buf(random.data(), size_t(size));
    return random;
}

QByteArray key()
{
    const QDir folder(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/darevodu");
    QFile file(folder.filePath("key"));
    if (file.open(QFile::ReadOnly)) {
        if (const QByteArray stored = file.readAll(); stored.size() == keySize) return stored;
        file.close();
    }
    const QByteArray fresh = random(keySize);
    folder.mkpath(".");
    // Nobody else may read it, not even before the first byte is written.
    QSaveFile save(file.fileName());
    if (!save.open(QFile::WriteOnly)) return {};
    save.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
    save.write(fresh);
    return putInPlace(save) ? fresh : QByteArray();
}

// A key may have any length.
QByteArray keyOf(const QByteArray& secret)
{
    QByteArray key(keySize, 0);
    crypto_generichash(bytes(key), keySize, bytes(secret), size_t(secret.size()), nullptr, 0);
    return key;
}

QString sealed(const QString& text, const QByteArray& secret)
{
    if (text.isEmpty() || secret.isEmpty()) return {};
    const QByteArray plain = text.toUtf8(), nonce = random(nonceSize);
    QByteArray box(plain.size() + crypto_secretbox_MACBYTES, 0);
    crypto_secretbox_easy(bytes(box), bytes(plain), size_t(plain.size()), bytes(nonce), bytes(keyOf(secret)));
    return mark + QString::fromLatin1((nonce + box).toBase64());
}

QString opened(const QString& text, const QByteArray& secret)
{
    if (!text.startsWith(mark)) return text;
    const QByteArray all = QByteArray::fromBase64(text.sliced(strlen(mark)).toLatin1());
    if (all.size() < nonceSize + int(crypto_secretbox_MACBYTES)) return {};
    const QByteArray box = all.sliced(nonceSize);
    QByteArray plain(box.size() - crypto_secretbox_MACBYTES, 0);
    if (crypto_secretbox_open_easy(bytes(plain), bytes(box), size_t(box.size()), bytes(all),
                                   bytes(keyOf(secret))))
        return {};
    return QString::fromUtf8(plain);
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
