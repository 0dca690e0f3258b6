// Server lists come as plain XML or enciphered: the tag "VXK1", then the Base64 text of RC4-enciphered bytes. The keys
// are the deployment's.
#pragma once

#include <QString>

namespace portal {

// Both throw a Failure for a text that can't be opened.
QString openServerList(const QByteArray& text);     // a downloaded one: mostly GBK
QString openGameServerList(const QByteArray& text); // the game's own file: mostly UTF-8

// The value of the header that goes with the download of a list.
QByteArray sealFlag(const QString& text);

} // namespace portal
