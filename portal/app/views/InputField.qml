// One line of typed text: hint, limit, filter, clear button, hidden text. Letters that are still being composed count as
// typed for the hint, and are left alone until they are done.
import QtQuick
import portal

FocusScope {
    id: field

    property string hint
    property color hintColor: Theme.hint
    property bool digits: false
    property string refused // a regular expression: what it finds is taken out
    property int limit: 100 // characters; an emoji is one
    property bool hidden: false
    property bool plain: hidden // no words: keyboards neither propose nor learn any, and hold no letters back
    property bool clears: false // with a button that empties it
    property alias text: input.text
    property alias color: input.color
    property alias font: input.font
    property alias align: input.horizontalAlignment
    property alias readOnly: input.readOnly
    property alias validator: input.validator
    readonly property alias composing: input.inputMethodComposing
    readonly property bool empty: input.text === "" && input.preeditText === ""

    signal edited
    signal accepted

    function clean(text) {
        // What is pasted often brings its line's end and other signs that nobody sees, and a phone number its country.
        const unseen = /[\u0000-\u001f\u007f-\u009f\u200b\u200e\u200f\u2028-\u202e\u2060-\u2069\ufeff]/g;
        let kept = text.replace(digits ? /[^0-9]/g : unseen, "");
        const isPhone = digits && limit === 11;
        if (isPhone)
            kept = kept.replace(/^(00)?86(?=1\d{10}$)/, "");
        if (refused !== "") // not with the flag "u": Qt 6.4 then finds nothing behind the first character that fits
            kept = kept.replace(new RegExp(refused, "g"), "");
        return App.firstCharacters(kept, limit);
    }

    implicitWidth: 200
    implicitHeight: 48

    TextInput {
        id: input

        anchors.left: parent.left
        anchors.right: cross.visible ? cross.left : parent.right
        anchors.rightMargin: cross.visible ? 6 : 0
        height: parent.height
        focus: true
        activeFocusOnTab: true
        verticalAlignment: TextInput.AlignVCenter
        clip: true
        selectByMouse: true
        color: enabled ? Theme.text : Theme.hint
        selectionColor: Theme.goldBottom
        selectedTextColor: Theme.goldText
        font.pixelSize: 16
        echoMode: field.hidden ? TextInput.Password : TextInput.Normal
        passwordCharacter: "•"
        inputMethodHints: field.digits ? Qt.ImhDigitsOnly : field.plain ? Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase : Qt.ImhNoAutoUppercase
        onTextEdited: {
            const kept = field.clean(text);
            if (kept !== text) {
                const before = field.clean(text.slice(0, cursorPosition));
                text = kept;
                cursorPosition = Math.min(before.length, kept.length);
            }
            field.edited();
        }
        onAccepted: field.accepted()
    }

    AppText {
        anchors.left: input.left
        anchors.right: input.right
        anchors.verticalCenter: parent.verticalCenter
        visible: field.empty
        text: field.hint
        color: field.hintColor
        font.pixelSize: input.font.pixelSize
        horizontalAlignment: input.horizontalAlignment
        elide: Text.ElideRight
    }

    Loader {
        id: cross

        active: field.clears && !field.empty && !input.readOnly
        visible: active
        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        sourceComponent: IconButton {
            objectName: field.objectName + "Clear"
            width: 18
            height: 18
            name: "input_clear"
            onTapped: {
                input.clear();
                input.forceActiveFocus();
                field.edited();
            }
        }
    }
}
