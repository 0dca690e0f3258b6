// What the people of the town say, and what comes of it.
#include "sample/server/feature.h"
#include "sample/server/forge.h"
#include "sample/server/guard.h"
#include "sample/server/quests.h"
#include "sample/server/shops.h"
#include "sample/server/standing.h"

#include "game/data/creature_tables.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/dialog_messages.h"

#include <algorithm>
#include <string>
#include <string_view>

namespace sample {
namespace {

using namespace protocol;

constexpr u32 kQuestion = 7; // among the server's own

// The first words of each, by his name in the tables, and what a choice leads to.
constexpr std::pair<std::string_view, std::string_view> kTexts[] = {
    {"zheng_bo", "夜里走路，记得提一盏灯。\\n<@bye *告辞>"},
    {"gu_san", "铁冷了就不好打了，有话快说。\\n<@OpenShop#3 *看看兵器>\\n<@ShowRepire#1 *修理>\\n<@forge "
               "*锻炉>\\n<@bye *改日再来>"},
    {"forge", "炉子热着。要动哪一样？\\n<@forge#1 *精炼>    <@forge#2 *带运精炼>    <@forge#3 *改换类型>\\n"
              "<@forge#4 *转移精炼>    <@forge#5 *鉴定>\\n<@forge#basket *先给我些材料>\\n<@bye *改日再来>"},
    {"forge#basket",
     "打开背包，先放兵器，再放石头，剩下的交给火。\\n<@forge#1 *精炼>    <@forge *再看看炉子>\\n<@bye *改日再来>"},
    {"zhi_gu", "红莲治伤，蓝莲养神，别喝混了。\\n<@OpenShop#2 *买药>\\n<@SellItem#1 *卖东西>\\n<@bye *记下了>"},
    {"liu_popo", "慢慢看，不买也不要紧。\\n<@OpenShop#1 *看看货>\\n<@SellItem#1 *卖东西>\\n<@bye *再看看>"},
    {"shen_suan", "一件一件都记在账上，错不了。\\n<@store *打开库房>\\n<@shelves *打开大库房>\\n<@lock "
                  "*我要上一把锁>\\n<@bye *告辞>"},
    {"a_huai", "今晚风大，船不开。白鹭倒是可以喂。\\n<@mount#1 *看看坐骑>    <@mount#2 *让坐骑歇歇>\\n"
               "<@mount#basket *讨一只雏鹭>\\n<@bye *明日再来>"},
    {"mount#basket", "雏鹭认哨子。把它放进去，吹一声，它就长大了。\\n<@mount#1 *让它长大>\\n<@bye *记下了>"},
    {"wen_xiansheng", "坐，灯还亮着。想听什么？\\n<@tales *沉钟渡的旧事>\\n<@store *请仓吏开库房>\\n<@ask "
                      "*你想问我什么？>\\n<@bye *告辞>"},
    {"shi_lao", "草深，脚下当心蟹子。\\n<@bye *告辞>"},
    {"a_xi", "你看见我的灯了吗？又叫蛾子扑破了。\\n<@bye *我去找找>"},
    {"xiao_man", "信都送到了，就剩一封没写名字的。要寄卖东西，也可以交给我。\\n<@market *寄售行>\\n<@bye *告辞>"},
    {"night_watch", "天干物燥，小心灯火。\\n<@lanterns *哪盏灯还亮着？>\\n<@bye *辛苦了>"},
    {"tuan_tuan", "你会折纸灯吗？\\n<@bye *下次教你>"},
    {"tales", "沉钟渡的旧事，要从一口钟说起。那年河水涨到了镇门，渡工把钟沉在渡口，水才退下去。\\n"
              "如今每到起雾的夜里，还听得见它响。\\n<@wen_xiansheng *再说点别的>\\n<@bye *改日再听>"},
};

std::string_view TextOf(std::string_view name)
{
    const auto text = std::ranges::find(kTexts, name, &std::pair<std::string_view, std::string_view>::first);
    return text == std::end(kTexts) ? std::string_view() : text->second;
}

// How many lines the window needs for it. Answers are short.
int LinesOf(std::string_view text)
{
    constexpr std::string_view kLineEnd = "\\n";
    constexpr int kLongest = 25;
    int lines = 0;
    for (size_t end = 0; end != text.npos; ++lines) {
        end = text.find(kLineEnd);
        const std::string_view line = text.substr(0, end);
        if (!line.starts_with('<'))
            lines += int(std::ranges::count_if(line, [](char c) { return (c & 0xc0) != 0x80; }) - 1) / kLongest;
        text.remove_prefix(end == text.npos ? text.size() : end + kLineEnd.size());
    }
    return lines;
}

template <class Talk>
void Say(Client& client, std::string_view text, Talk talk)
{
    talk.width = 360;
    talk.height = u16(38 + 25 * LinesOf(text));
    talk.talk.assign(text.begin(), text.end());
    client.Send(talk);
}

const NpcDB* PersonOf(u64 guid)
{
    return NpcDBMgr::Instance().Get(u16(guid));
}

void OnSelect(Client& client, const NpcSelect& request)
{
    const NpcDB* const person = PersonOf(request.npc_guid);
    const std::string_view text = person ? TextOf(person->KeyName) : std::string_view();
    if (text.empty())
        return;
    Quests::Met(client, person->KeyName);
    Deeds::Met(client, person->Id);
    NpcTalkAck talk;
    talk.npc_guid = request.npc_guid;
    QUEST_STATE_INFO quests;
    quests.item = Quests::Of(client, person->KeyName);
    if (!quests.item.empty())
        talk.quest_states.push_back(std::move(quests));
    Say(client, text, std::move(talk));
}

// Answers whether the choice was no more than another text.
bool Act(Client& client, std::string_view choice)
{
    const auto open = [&](const char* name) {
        ShowFormNtf form;
        form.form_name = name;
        client.Send(form);
    };
    if (Shops::Open(client, choice))
        return false;
    if (Forge::Open(client, choice)) {
        // a basket comes with advice
    } else if (choice == "store") {
        open("仓库");
    } else if (choice == "shelves") {
        open("高级仓库");
    } else if (choice == "lock") {
        open("账号安全");
    } else if (choice == "lanterns") {
        Guard::Ask(client);
    } else if (choice == "market") {
        open("交易行表单");
    } else if (choice == "ask") {
        MsgDlgReq question;
        question.dlg_id = kQuestion;
        question.str = "今晚要在河上放灯吗？#BUTTON1#放#BUTTONEND##BUTTON2#不放#BUTTONEND#";
        client.Send(question);
    }
    return !TextOf(choice).empty();
}

void OnChoice(Client& client, const NpcTalkReq& request)
{
    NpcTalkAck talk;
    talk.npc_guid = request.npc_guid;
    if (Act(client, request.func))
        Say(client, TextOf(request.func), std::move(talk));
}

void OnFreeChoice(Client& client, const NpcTalkReqEx& request)
{
    if (Act(client, request.func))
        Say(client, TextOf(request.func), NpcTalkAckEx3());
}

void OnAnswer(Client& client, const MsgDlgAck& answer)
{
    if (answer.dlg_id != kQuestion)
        return;
    RelationChatNtf line;
    line.type = 1;
    line.chat_message.role_name = "闻先生:30:0:1:1";
    line.chat_message.message = answer.key == 0 ? "那就去河边，灯我替你点。" : "也好，灯留着明晚放。";
    client.Send(line);
}

const Enter s_people{{.inWorld = {On(OnSelect), On(OnChoice), On(OnFreeChoice), On(OnAnswer)}}};

} // namespace
} // namespace sample
