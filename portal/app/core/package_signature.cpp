#include "portal/app/core/package_signature.h"

#include <QCryptographicHash>
#include <QFile>

#include <openssl/evp.h>

#include <memory>

namespace portal {
namespace {

const uchar* bytesOf(const QByteArray& bytes)
{
    return reinterpret_cast<const uchar*>(bytes.constData());
}

} // namespace

bool isSignedPackage(const QString& path, const QByteArray& publisherKey)
{
    constexpr qint64 signatureSize = 64;
    QFile file(path);
    if (!file.open(QFile::ReadOnly) || file.size() <= signatureSize)
        return false;
    QCryptographicHash hash(QCryptographicHash::Sha512);
    for (qint64 left = file.size() - signatureSize; left > 0;) {
        const QByteArray block = file.read(std::min<qint64>(left, 1 << 20));
        if (block.isEmpty())
            return false;
        hash.addData(block);
        left -= block.size();
    }
    const QByteArray digest = hash.result();
    const QByteArray signature = file.read(signatureSize);

    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
        EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytesOf(publisherKey), size_t(publisherKey.size())),
        EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return key && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(check.get(), bytesOf(signature), size_t(signature.size()), bytesOf(digest),
                            size_t(digest.size())) == 1;
}

} // namespace portal
