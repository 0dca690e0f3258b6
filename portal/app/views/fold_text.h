#pragma once

#include <QFont>
#include <QString>

namespace portal {

// A text cut so that a link fits behind it on its last line.
struct Fold {
    bool cut = false; // false: all of it fits, and `text` is empty
    QString text;     // with an ellipsis at its end
    qreal end = 0;    // where that ends on the line
};
Fold foldText(const QString& text, const QFont& font, qreal width, int lines, const QString& link);

} // namespace portal
