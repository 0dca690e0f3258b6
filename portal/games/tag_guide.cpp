/*
 * Shows a dialog that explains the marks, one line for each label in the remote config. markOf()
 * mostly fills a single field of an otherwise blank GameInfo and lets gameMarks() choose the
 * picture, so the choice is not repeated here.
 */
#include "portal/games/tag_guide.h"

#include "portal/app/core/router.h"
#include "portal/app/home/remote_config.h"
#include "portal/games/game_shown.h"

namespace portal {
namespace {

// By the numbers of the operators' list; other numbers have no mark.
GameMark markOf(const AgentLabelInfo& label)
{
    GameInfo game;
    // Only kinds 2 and 3 use the label's own picture address.
    const QString address = label.labelUrl.value_or("");
    // A missing type, or one that is not a number, becomes 0 and matches no case, so the game
    // stays blank.
    switch (label.labelType.value_or("").toInt()) {
    case 1:
        return {.picture = "huo", .width = 0, .height = 36};
    case 2:
        game.newSpecialEffects = address;
        break;
    case 3:
        game.useCrownSpecialEffectsV2 = address;
        break;
    case 4:
        game.retroUrl = "-";
        break;
    case 5:
        game.gameInfoTypeId = 23;
        break;
    case 6:
        game.isSupportCloud = 1;
        break;
    case 7:
        return {.picture = "ic_version_hall_cloud_support", .width = 48, .height = 17};
    case 8:
        game.cbgOpened = 1;
        break;
    case 9:
        game.detailsSpecialEffects = "-";
        break;
    case 10:
        game.welfareSpecialEffects = "-";
        break;
    case 11:
        return {.picture = "details", .width = 32, .height = 16};
    }
    const List<GameMark> marks = gameMarks(game);
    // With no mark the label still gets its line in the dialog, with an empty mark before the
    // text.
    return marks.empty() ? GameMark() : marks.front();
}

class TagGuideLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList lines READ lines CONSTANT)
public:
    QVariantList lines() const
    {
        QVariantList lines;
        for (const AgentLabelInfo& label : remoteConfig().agentLabels)
            lines += QVariantMap{{"mark", toMap(markOf(label))}, {"text", label.labelDesc.value_or("")}};
        return lines;
    }
};

} // namespace

void showTagGuide()
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    router().show("games/TagGuideDialog.qml", std::make_shared<TagGuideLogic>(), options);
}

} // namespace portal

#include "tag_guide.moc"
