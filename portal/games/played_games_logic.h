// The servers that the user has played, game by game: from here they play on, on this phone or on a cloud device.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/app/core/list_logic.h"
#include "portal/games/played_groups.h"

namespace portal {

// The games and their servers as one list of rows; the rows of a closed game are left out.
MODEL(PlayedRow, (Num, kind), (Num, group), (Num, entry), (Text, title), (Text, detail), (Text, role), (Text, icon),
      (Flag, expanded), (Flag, selected), (Flag, open), (Flag, onCloud), (Flag, hasCloud), (Flag, merged))

class PlayedGamesLogic : public ListLogic<PlayedRow> {
    Q_OBJECT
    Q_PROPERTY(bool editing READ editing NOTIFY changed)
    Q_PROPERTY(int selectedCount READ selectedCount NOTIFY changed)
    Q_PROPERTY(bool allSelected READ allSelected NOTIFY changed)
public:
    enum RowKind { Game, Server, Ending };
    static constexpr int rowHeight = 62, mergedRowHeight = 82; // in the view

    void onInit() override;
    bool onBack() override; // ends the choice of games to delete

    bool editing() const { return m_editing; }
    int selectedCount() const { return int(m_selected.size()); }
    bool allSelected() const { return !m_groups.empty() && m_selected.size() + 1 == m_groups.size(); }

    Q_INVOKABLE void toggleEditing();
    Q_INVOKABLE void toggleGame(int row);
    // How far the list has to scroll so that a game that was just opened is seen, its header at least.
    // `top`: where the header stands in the view.
    Q_INVOKABLE double revealDistance(int row, double top, double viewHeight) const;
    Q_INVOKABLE void toggleSelected(int row);
    Q_INVOKABLE void toggleSelectAll();
    Q_INVOKABLE void askToDelete();

    Q_INVOKABLE void play(int row);
    Q_INVOKABLE void playOnCloud(int row);
    // Where there are none yet: the way to games.
    Q_INVOKABLE virtual void goToFirstTab();

signals:
    void changed();
    void cloudWanted();  // to see which games run on the devices
    void cloudStarted(); // a game, on a device

protected:
    Task<List<PlayedRow>> loadPage(int page) override;

private:
    const PlayedGame& gameAt(int row);
    Task<> deleteSelected();
    Task<> start(PlayedGame game, std::optional<Num> device);
    Task<> startCloudPlay(PlayedGame game);

    List<PlayedGroup> m_groups;
    List<Num> m_selected; // groups
    bool m_editing = false;
};

} // namespace portal
