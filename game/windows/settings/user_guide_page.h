// How the game is played: topics in a tree, and the text of the chosen one.
#pragma once

#include "game/gui/controls/game_window.h"

#include <string_view>

class GameUserGuide : public GameWindow {
public:
    explicit GameUserGuide(RDWndBase* layer);

    // The tree as the table has it.
    void UpdataUserGuideData();
    // All topics of that group, one below the other.
    void InitUserGuideData(std::string_view group);

private:
    void PrepareTree();
    void PrepareText();
    void ShowTopic();
    void FollowTree();
    void FollowBar();
};
