// What the people of the town say, and what comes of it.
#include "sample/server/feature.h"

#include "game/protocol/chat_messages.h"
#include "game/protocol/dialog_messages.h"

#include <algorithm>
#include <string>
#include <string_view>

namespace sample {
namespace {

using namespace protocol;

// By the name of the choice that leads there.
constexpr std::pair<std::string_view, std::string_view> kTexts[] = {
    {"tales", "沉钟渡的旧事，要从一口钟说起。那年河水涨到了镇门，渡工把钟沉在渡口，水才退下去。\\n"
              "如今每到起雾的夜里，还听得见它响。\\n<@hello *再说点别的><@bye *改日再听>"},
    {"hello", "坐，灯还亮着。想听什么？\\n<@tales *沉钟渡的旧事><@store *请仓吏开库房><@ask *你想问我什么？><@bye *告辞>"},
};

void Say(Client& client, std::string_view text)
{
    NpcTalkAckEx3 talk;
    talk.width = 360;
    talk.height = 190;
    talk.talk.assign(text.begin(), text.end());
    client.Send(talk);
}

void OnChoice(Client& client, const NpcTalkReqEx& request)
{
    const auto text = std::ranges::find(kTexts, request.func, &std::pair<std::string_view, std::string_view>::first);
    if (text != std::end(kTexts))
        return Say(client, text->second);
    if (request.func == "store") {
        ShowFormNtf form;
        form.form_name = "仓库";
        client.Send(form);
    } else if (request.func == "ask") {
        MsgDlgReq question;
        question.dlg_id = 7;
        question.str = "今晚要在河上放灯吗？#BUTTON1#放#BUTTONEND##BUTTON2#不放#BUTTONEND#";
        client.Send(question);
    }
}

void OnAnswer(Client& client, const MsgDlgAck& answer)
{
    RelationChatNtf line;
    line.type = 1;
    line.chat_message.role_name = "闻先生:30:0:1:1";
    line.chat_message.message = answer.key == 0 ? "那就去河边，灯我替你点。" : "也好，灯留着明晚放。";
    client.Send(line);
}

const Enter s_people{{.inWorld = {On(OnChoice), On(OnAnswer)}}};

} // namespace
} // namespace sample
