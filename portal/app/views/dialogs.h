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
    bool deletes = false;    // the second button does, and is red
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

// An open dialog. Whoever opened it may change it and close it: a question in two steps, an update with its progress, a
// form that closes once the server agreed.
class Dialog : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(QString message READ message NOTIFY changed)
    Q_PROPERTY(QString mainText READ mainText NOTIFY changed)
    Q_PROPERTY(QString secondText READ secondText NOTIFY changed)
    Q_PROPERTY(bool deletes READ deletes NOTIFY changed)
    Q_PROPERTY(bool hasContent READ hasContent CONSTANT)
    Q_PROPERTY(QString picture READ picture CONSTANT)
    Q_PROPERTY(bool centred READ centred CONSTANT)
    Q_PROPERTY(bool closeBelow READ closeBelow CONSTANT)
    Q_PROPERTY(QVariantList buttonColors READ buttonColors NOTIFY changed)
public:
    Dialog(DialogText text, DialogPicture picture);

    const DialogText& text() const { return m_text; }
    // New texts and another `mayClose`. The content stays what it was.
    void change(DialogText text);
    void setButtonColors(const QVariantList& colors);
    // Ends when it closes.
    Task<Choice> choice() const;

    void onInit() override;

    QString title() const { return m_text.title; }
    QString message() const { return m_text.message; }
    QString mainText() const { return m_text.mainText; }
    QString secondText() const { return m_text.secondText; }
    bool deletes() const { return m_text.deletes; }
    bool hasContent() const { return !m_text.content.isEmpty(); }
    QString picture() const { return m_picture.name; }
    bool centred() const { return m_picture.centred; }
    bool closeBelow() const { return m_picture.closeBelow; }
    QVariantList buttonColors() const { return m_picture.buttonColors; }

    Q_INVOKABLE void choose(int button);
    Q_INVOKABLE void placeContent(QQuickItem* place);

signals:
    void changed();

private:
    friend std::shared_ptr<Dialog> openDialog(DialogText text, std::optional<DialogPicture> picture);
    DialogText m_text;
    DialogPicture m_picture;
    QFuture<QVariant> m_closed;
};

// With a picture it looks like showPictureDialog, else like showAppDialog.
std::shared_ptr<Dialog> openDialog(DialogText text, std::optional<DialogPicture> picture = {});

// A message with one or two buttons; with two, the second is the gold one. Only its buttons close it.
Task<Choice> showCommonDialog(DialogText text);
// The same for a question whose gold answer goes on: false for the other one, and when somebody else closed it.
Task<bool> confirm(QString question, QString no, QString yes);
// The same before something is deleted.
Task<bool> confirmDelete(QString question);
// The same for something to know.
Task<> tell(QString message, QString button = "我知道了");
// The same with a title and, if wanted, a view of the caller's. The back key closes it, too.
Task<Choice> showAppDialog(DialogText text);
// Picture, title, long message, gold button, grey link.
Task<Choice> showPictureDialog(DialogText text, DialogPicture picture);

// Turns over the page until the caller closes it. The text says what takes so long. The back key takes it away, and
// what takes long goes on.
std::shared_ptr<RouteEntry> showBusyDialog(const QString& text = "");

// One small view at a place of the screen; any tap takes it away. Nothing when one is shown already.
void showOverlayOnce(const QString& page, const std::shared_ptr<PageLogic>& logic, const QPointF& place);
void hideFloatingOverlay();

// A card under the title bar of whatever page shows, for a minute. It belongs to no page, and takes the place of an
// older one.
void showTopNotice(const QString& page, const std::shared_ptr<PageLogic>& logic);
void hideTopNotice();

// Pictures over the whole screen.
void showImageGallery(const QStringList& urls, int initialIndex);

// One picture of the app over the whole screen, until a tap. It is as wide as the screen; `cover` keeps its shape.
void showImagePreview(const QString& picture, bool cover);

// 272 on a wide screen, else 80 % of it.
double dialogWidth(double screenWidth, double screenHeight);
// How many lines a text will take, by counting half and full widths.
int estimateLineCount(int width, int fontSize, const QString& text);

} // namespace portal
