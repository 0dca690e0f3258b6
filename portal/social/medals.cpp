#include "portal/social/medals.h"

#include "portal/app/core/toast.h"

namespace portal {
namespace {

// Names by level; the first is also that of players without a medal.
struct Medal {
    UserMedalType type;
    std::vector<const char*> names;
};

const Medal shownMedals[]{
    {UserMedalType::Recharge,
     {"初出茅庐", "初出茅庐", "财大气粗", "家里有矿", "挥金如土", "富可敌国", "万壕之壕", "谁人不识君"}},
    {UserMedalType::Game, {"初入江湖", "初入江湖", "游戏高手", "游戏达人", "游戏宗师", "超级游戏王"}},
    {UserMedalType::Login, {"初来乍到", "初来乍到", "崭露头角", "一代宗师", "超凡入圣", "肝帝"}},
};

} // namespace

QString medalFolder(Num type)
{
    constexpr const char* folders[]{"", "medal/pay/", "medal/pay/", "medal/game/", "medal/login/"};
    return type >= 0 && type < Num(std::size(folders)) ? folders[type] : "";
}

Task<MedalLevels> loadMedalLevels()
{
    MedalLevels levels{};
    const auto reply = co_await api(ep::getMedal);
    for (const BillboardGrade& medal : reply.entity)
        if (const Num type = medal.billboardType.value_or(-1); type >= 0 && type < Num(levels.size()))
            levels[size_t(type)] = medal.grade.value_or(0);
    co_return levels;
}

void UserMedalLogic::load()
{
    setStatus(Loading);
    loadState([this] { return ask(); });
}

Task<> UserMedalLogic::ask()
{
    try {
        m_levels = co_await loadMedalLevels();
    } catch (const std::exception& error) {
        tellFault(error);
        throw;
    }
    emit medalsChanged();
}

QVariantList UserMedalLogic::medals() const
{
    QVariantList list;
    for (const Medal& medal : shownMedals) {
        const size_t highest = medal.names.size() - 1;
        const size_t level = size_t(std::clamp<Num>(m_levels[size_t(medal.type)], 0, Num(highest)));
        list += QVariantMap{{"folder", medalFolder(Num(medal.type))},
                            {"name", medal.names[level]},
                            {"levels", int(highest)},
                            {"level", int(level)}};
    }
    return list;
}

} // namespace portal
