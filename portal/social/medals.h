// What a player is honoured for: paying, playing, coming back. Each medal has levels, which the backend works out.
#pragma once

#include "portal/api/endpoints/social.h"
#include "portal/app/core/page_logic.h"

#include <array>

namespace portal {

// What rankings and medals are about. The backend counts them so.
enum class UserMedalType { None, RechargeWeekly, Recharge, Game, Login, Max };

// The folder with the pictures of a kind; "" where there are none.
QString medalFolder(Num type);

// The user's level in each kind, 0 for none yet.
using MedalLevels = std::array<Num, size_t(UserMedalType::Max)>;
Task<MedalLevels> loadMedalLevels();

class UserMedalLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList medals READ medals NOTIFY medalsChanged) // {folder, name, levels, level}
public:
    void onReady() override { load(); }
    QVariantList medals() const;
    Q_INVOKABLE void load();

signals:
    void medalsChanged();

private:
    Task<> ask();
    MedalLevels m_levels{};
};

} // namespace portal
