// Standard, Qt and QCoro headers that nearly every file of the portal includes.
#pragma once

#include "common/precompiled.h"

#include <QAbstractListModel>
#include <QFuture>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QObject>
#include <QPromise>
#include <QQmlEngine>
#include <QQuickItem>
#include <QString>
#include <QTimer>
#include <QVariant>

#include <QCoro/QCoroFuture>
#include <QCoro/QCoroNetworkReply>
#include <QCoro/QCoroTask>
