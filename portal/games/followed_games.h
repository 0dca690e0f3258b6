// The games that the user follows.
#pragma once

#include "portal/api/endpoints/games.h"
#include "portal/app/core/list_logic.h"

namespace portal {

MODEL(FollowedRow, (FollowedGame, game), (Flag, selected))

class FollowedGamesLogic : public ListLogic<FollowedRow> {
    Q_OBJECT
    Q_PROPERTY(bool editing READ editing NOTIFY changed)
    Q_PROPERTY(int total READ total NOTIFY changed)
    Q_PROPERTY(int selectedCount READ selectedCount NOTIFY changed)
    Q_PROPERTY(bool allSelected READ allSelected NOTIFY changed)
    Q_PROPERTY(bool plain READ plain CONSTANT) // without pictures and tags
public:
    void onInit() override;
    bool onBack() override; // ends the choice of games to give up

    bool editing() const { return m_editing; }
    int total() const { return int(m_total); }
    int selectedCount() const { return int(m_selected.size()); }
    bool allSelected() const { return rows().count() > 0 && selectedCount() == rows().count(); }
    bool plain() const;

    Q_INVOKABLE void toggleEditing();
    Q_INVOKABLE void toggleSelected(int row);
    Q_INVOKABLE void toggleSelectAll();
    Q_INVOKABLE void askToDelete();
    // The page of the game, to choose a server.
    Q_INVOKABLE void enter(int row);

    // Those tags that fit side by side.
    Q_INVOKABLE static QStringList fittingTags(const QVariantList& tags, double width);

signals:
    void changed();

protected:
    Task<List<FollowedRow>> loadPage(int page) override;
    size_t fullPage() const override { return 100; }

private:
    bool isSelected(const FollowedGame& game) const;
    void select(const List<Num>& ids);
    Task<> deleteSelected();

    Num m_total = 0;
    bool m_editing = false;
    List<Num> m_selected; // ids of what is followed
};

} // namespace portal
