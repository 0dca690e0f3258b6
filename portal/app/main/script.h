// Plays a file of steps through the portal as a person does:
//
//     wait agree                 until a view of that name shows
//     gone dialog
//     tap agree
//     type accountText ache
//     open /setting_screen
//     expect title 设置          the text of the view
//     wait-log the game ended with 0
//     back                       the phone's key
//     web document.links[0].click()   a line of script in the page of the web that shows
//     pause 0.5
//     capture main.png
//     quit
//
// A name is a view's object name, and `#` begins a comment. A step that fails, or waits for two minutes, ends the
// program with code 1. So does whoever closes the window before the last step.
#pragma once

#include "portal/app/core/task.h"

#include <QPointF>
#include <QString>

class QQuickItem;
class QQuickWindow;

namespace portal {

class Shell;

// Ends the program, and leaves its exit code in `code`.
Task<> playScript(Shell& shell, QString file, QString captures, int& code);

// The visible item with that object name, topmost page first; none when nothing shown has it.
QQuickItem* findShown(const QQuickWindow& window, const QString& name);
// Scrolls the lists around an item until it can be tapped, and says where.
QPointF bringIntoSight(QQuickItem& item);

} // namespace portal
