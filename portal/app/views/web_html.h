#pragma once

#include <QString>

namespace portal {

// What operators wrote for a web page, as far as a text view can show it: pictures fit its width, and nothing but the
// web is read.
QString webHtml(const QString& html, int width);

} // namespace portal
