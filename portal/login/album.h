// Pictures that the user shall keep.
#pragma once

#include "portal/app/core/task.h"

#include <QByteArray>
#include <QPointer>
#include <QQuickItem>

namespace portal {

// What the item shows, as a PNG so many times its size; empty when it can't be drawn.
Task<QByteArray> capture(QPointer<QQuickItem> item, double sharpness = 2);

// Into the phone's album. False when it isn't there afterwards.
Task<bool> saveToAlbum(QByteArray picture, QString name);

// A card of the page goes into the album, and the user is told how that ended.
Task<> saveCard(QPointer<QQuickItem> card, double sharpness = 2);

} // namespace portal
