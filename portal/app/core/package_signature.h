// Packages of the app end with their publisher's signature.
#pragma once

#include <QByteArray>
#include <QString>

namespace portal {

// Whether the file's last 64 bytes are the Ed25519 signature of the SHA-512 digest of all before them.
bool isSignedPackage(const QString& path, const QByteArray& publisherKey);

} // namespace portal
