// Runs first in every page of the box: lets it speak to the game, as postMessageToGame("AutoSize", "320|240").
(function () {
    const waiting = [];
    let box = null;
    window.postMessageToGame = function (type, value) {
        if (box)
            box.post(type, value || "");
        else
            waiting.push([type, value]);
    };
    if (typeof qt !== "undefined")
        new QWebChannel(qt.webChannelTransport, function (channel) {
            box = channel.objects.webBox;
            waiting.splice(0).forEach(message => window.postMessageToGame(...message));
        });
})();
