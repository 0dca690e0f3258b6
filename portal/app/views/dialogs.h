// Dialogs and other things that float over the pages. `co_await` gives which button closed the dialog.
#pragma once

#include "portal/app/core/router.h"

#include <QPointF>

namespace portal {

enum class Choice { None, Main, Second };

// Text of a dialog. Only `mainText` has to be there.
struct DialogText {
    QString title = {};
    QString message = {};
    QString mainText = "确定";
    QString secondText = {}; // "": one button
    // A QML file and its controller, in place of the message (titled dialog) or under it (picture dialog).
    QString content = {};
    std::shared_ptr<PageLogic> contentLogic = {};
    // Decides after a tap whether the dialog closes. Without it every tap closes.
    std::function<bool(Choice)> mayClose = {};
};

// The picture dialog's further parts.
struct DialogPicture {
    QString name;
    bool centred = false;           // a message of one line stands in the middle
    bool closeBelow = false;        // a round close button under the card
    bool closesOutside = false;     // by the back key or a tap outside
    QVariantList buttonColors = {}; // none: gold
};

// A message with one or two buttons; with two, the second is the gold one. Only its buttons close it.
Task<Choice> showCommonDialog(DialogText text);
// The same with a title and, if wanted, a view of the caller's.
Task<Choice> showAppDialog(DialogText text);
// Picture, title, long message, gold button, grey link.
Task<Choice> showPictureDialog(DialogText text, DialogPicture picture);

// Turns over the page until the caller closes it.
std::shared_ptr<RouteEntry> showBusyDialog();

// One small view at a place of the screen; any tap takes it away. Nothing when one is shown already.
void showOverlayOnce(const QString& page, const std::shared_ptr<PageLogic>& logic, const QPointF& place);
void hideFloatingOverlay();

// Pictures over the whole screen.
void showImageGallery(const QStringList& urls, int initialIndex);

// 272 on a wide screen, else 80 % of it.
double dialogWidth(double screenWidth, double screenHeight);
// How many lines a text will take, by counting half and full widths.
int estimateLineCount(int width, int fontSize, const QString& text);

} // namespace portal
