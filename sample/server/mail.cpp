// Letters. Everybody finds some when he comes for the first time; what lies in them is taken out once.
#include "sample/server/feature.h"
#include "sample/server/letters.h"
#include "sample/server/things.h"
#include "sample/server/world_time.h"

#include "game/protocol/chat_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/notice_messages.h"

#include <algorithm>
#include <vector>

#include "game/protocol/tables.h"

namespace protocol {
RECORD(SampleLetter, (MAIL_HEADER_INFO, header)(MAIL_BODY_INFO_64, body))
RECORD(SampleLetters, (u8, hasGifts)(u64, last)(u16, num)(SampleLetter, list, num))
} // namespace protocol

namespace sample {
namespace {

using namespace protocol;

enum : u32 { kUnread, kGold, kIngots, kFirstThing, kPoints = 8 }; // bits of a letter's state

struct Gift {
    const char *from, *text;
    i32 gold, ingots;
    std::vector<std::pair<u16, int>> things; // kind and how many
};

const Gift kGifts[] = {
    {"浮灯洲", "欢迎来到浮灯洲。\n夜里风大，带上这些再出门。", 500, 0, {{201, 5}, {202, 5}}},
    {"驿卒小满", "有人托我捎来几张符，没写名字。", 0, 0, {{203, 2}}},
    {"里正郑伯", "今晚放灯，记得来河边。", 0, 0, {}},
    {"河神庙", "河神庙的香火钱，见者有份。", 0, 20, {}},
};

constexpr u32 kLasts = 30 * 86400; // seconds

bool HoldsSomething(const SampleLetter& letter)
{
    return letter.header.status & ~(1u << kUnread);
}

SampleLetter* Find(Client& client, u64 id)
{
    for (SampleLetter& letter : client.OfRole<SampleLetters>().list)
        if (letter.header.mail_id == id)
            return &letter;
    return nullptr;
}

// What is left of each letter's time; those without any are gone.
SampleLetters& Letters(Client& client)
{
    SampleLetters& letters = client.OfRole<SampleLetters>();
    std::erase_if(letters.list,
                  [](const SampleLetter& letter) { return letter.header.send_time + kLasts <= UnixTime(); });
    SetCounts(letters);
    for (SampleLetter& letter : letters.list)
        letter.header.left_time = letter.header.send_time + kLasts - UnixTime();
    return letters;
}

void OnEnters(Client& client)
{
    SampleLetters& letters = Letters(client);
    if (!letters.hasGifts) {
        letters.hasGifts = 1;
        for (const Gift& gift : kGifts) {
            Letter letter{gift.from, gift.text, gift.gold, gift.ingots};
            for (const auto& [kind, amount] : gift.things)
                letter.things.push_back(Belongings::Make(client, kind, amount));
            Letter::Send(client, std::move(letter));
        }
    }
    if (std::ranges::any_of(letters.list, [](const SampleLetter& letter) { return letter.header.status & 1u; }))
        client.Send(NewMailNtf());
}

// Those behind the last one that the client knows.
void OnList(Client& client, const MaillistReq& request)
{
    MaillistAck ack;
    for (const SampleLetter& letter : Letters(client).list)
        if (letter.header.type == request.type && letter.header.mail_id > request.mail_id)
            ack.mails.push_back(letter.header);
    client.Send(ack);
}

void OnOpen(Client& client, const MailOpenReq& request)
{
    if (SampleLetter* const letter = Find(client, request.id)) {
        letter->header.status &= ~(1u << kUnread);
        client.Send(MailOpenAck64{request.id, letter->body});
    }
}

// Answers why not.
i32 TakeOut(Client& client, SampleLetter* letter, u32 attachment)
{
    if (!letter)
        return ERR_MAIL_NO_MAIL;
    if (attachment < kGold || attachment > kPoints || !(letter->header.status & 1u << attachment))
        return ERR_MAIL_NO_ATTACH;
    if (attachment == kGold)
        Belongings::GiveGold(client, letter->body.gold);
    else if (attachment == kIngots)
        Belongings::GiveMoney(client, role_ingot, letter->body.yuanbao);
    else if (attachment == kPoints)
        Belongings::GiveMoney(client, role_integral, letter->body.integral);
    else if (!Belongings::PutIn(client, letter->body.items[attachment - kFirstThing]))
        return ERR_ITEM_SPACE_FULL;
    letter->header.status &= ~(1u << attachment);
    return ERR_OK;
}

void OnTakeOut(Client& client, const MailAttachmentGetReq& request)
{
    const i32 fault = TakeOut(client, Find(client, request.mail_id), request.index);
    client.Send(MailAttachmentGetAck{request.mail_id, request.index, u32(fault)});
}

// What has gone by itself meanwhile is gone; the client still shows it.
void OnDelete(Client& client, const MailDeleteReq& request)
{
    if (const SampleLetter* const letter = Find(client, request.id); letter && HoldsSomething(*letter))
        return client.Send(MailDeleteAck{request.id, ERR_RULECHECKFAIL});
    SampleLetters& letters = client.OfRole<SampleLetters>();
    std::erase_if(letters.list, [&](const SampleLetter& letter) { return letter.header.mail_id == request.id; });
    SetCounts(letters);
    client.Send(MailDeleteAck{request.id, ERR_OK});
}

const Enter s_mail{{
    .inWorld = {On(OnList), On(OnOpen), On(OnTakeOut), On(OnDelete)},
    .enters = OnEnters,
}};

} // namespace

void Letter::Send(Client& client, Letter letter)
{
    SampleLetters& letters = client.OfRole<SampleLetters>();
    SampleLetter& written = letters.list.emplace_back();
    written.header.mail_id = ++letters.last;
    written.header.send_time = UnixTime();
    written.header.left_time = kLasts;
    written.header.sender = std::move(letter.from);
    written.header.status = 1u << kUnread | u32(letter.gold > 0) << kGold | u32(letter.ingots > 0) << kIngots;
    for (size_t i = 0; i < letter.things.size(); ++i)
        written.header.status |= 1u << (kFirstThing + i);
    written.body.text = std::move(letter.text);
    written.body.gold = letter.gold;
    written.body.yuanbao = letter.ingots;
    written.body.items = std::move(letter.things);
    SetCounts(written.body);
    SetCounts(letters);
    client.Send(NewMailNtf());
}

} // namespace sample
