// The way from the feedback to the help chat.
import QtQuick
import portal

IconButton {
    objectName: "questions"
    width: 24
    height: 24
    name: "ic_feedback_start_custom_questions"
}
