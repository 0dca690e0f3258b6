/*
 * Lets handlers written for the newer message forms also receive the older ones. AcceptOldForms
 * walks a table of pairs and has Handlers pass each old form through To64, which empties the
 * target and converts it field by field, handing nested items to ItemInfoTo64. The other functions
 * build a local role from either kind of role list and pack a value into a form parameter.
 */
#include "game/protocol/protocol_tools.h"

#include "common/encoding.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/form_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/item_extension.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/market_messages.h"
#include "game/protocol/notice_messages.h"
#include "game/protocol/quest_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/protocol/treasure_house_messages.h"

#include "ClientDB.pb.h"

#include <cstring>

namespace protocol {
namespace {

// Messages that say the same: who handles `now` hears both.
struct Forms {
    const Layout& old;
    const Layout& now;
};
// Each row gives the old form first, then the new. Some pairs have the same fields and differ only
// in number, such as SysMsgNtf (3/130) and CSSysMsgNtf (2/4). Two old forms may share a new one,
// as those of SubmitFormAck do. The rows only bind references, so it does not matter whether the
// layouts are initialized yet.
const Forms kForms[] = {
    {AttrShowNtf2::kLayout, AttrShowNtf64::kLayout},
    {AttrShowNtfEx2::kLayout, AttrShowNtfEx64::kLayout},
    {CangBaoGeMineAck::kLayout, CangBaoGeMineAck64::kLayout},
    {CangBaoGeSellItemListAck::kLayout, CangBaoGeSellItemListAck64::kLayout},
    {CangBaoGeSoldListAck::kLayout, CangBaoGeSoldListAck64::kLayout},
    {DelegateMineAck2::kLayout, DelegateMineAck64::kLayout},
    {DelegateSellListAck::kLayout, DelegateSellListAck64::kLayout},
    {ItemAddAck::kLayout, ItemAddAck64::kLayout},
    {ItemTipNtf::kLayout, ItemTipNtf64::kLayout},
    {ItemUpdateNtf::kLayout, ItemUpdateNtf64::kLayout},
    {MailOpenAck2::kLayout, MailOpenAck64::kLayout},
    {MonsterAppearNtf5::kLayout, MonsterAppearNtf64Mobile::kLayout},
    {PlayerAppearNtf3::kLayout, PlayerAppearNtf64::kLayout},
    {PlayerQueryNtf::kLayout, PlayerQueryNtf64::kLayout},
    {QuestAddNtf::kLayout, QuestAddNtf2::kLayout},
    {RoleAttrNtf::kLayout, RoleAttrNtf64::kLayout},
    {SkillAddAck::kLayout, SkillAddAck2::kLayout},
    {SkillProficiencyNtf::kLayout, SkillProficiencyNtf2::kLayout},
    {SubmitFormAck2::kLayout, SubmitFormAck::kLayout},
    {SubmitFormAck4::kLayout, SubmitFormAck::kLayout},
    {SysMsgNtf::kLayout, CSSysMsgNtf::kLayout},
    {TaobaoNpcShopAck::kLayout, TaobaoNpcShopAck64::kLayout},
    {TaobaoNpcShopAckEx::kLayout, TaobaoNpcShopAckEx64::kLayout},
    {TradeP2PArrangeNtf::kLayout, TradeP2PArrangeNtf64::kLayout},
    {TradeStallQueryNtf::kLayout, TradeStallQueryNtf64::kLayout},
};

// The hook that To64 gives to Convert. Layouts are compared by address, which is what makes the
// casts below valid; false means that the pair was not handled here.
bool ConvertItem(const Layout& from, const void* source, const Layout& to, void* target)
{
    if (&from != &ITEM_INFO::kLayout || &to != &ITEM_INFO_64::kLayout)
        return false;
    ProtocolTools::ItemInfoTo64(*static_cast<const ITEM_INFO*>(source), *static_cast<ITEM_INFO_64*>(target));
    return true;
}

} // namespace

void ProtocolTools::AcceptOldForms()
{
    // The check looks at the old form only, so handlers of the new form may still be registered
    // after this call, but those of an old form must be there before it.
    for (const Forms& forms : kForms)
        if (!Handlers::HasAny(forms.old)) // whoever knows the old form would act twice
            Handlers::Forward(forms.old, forms.now, &ProtocolTools::To64);
}

void ProtocolTools::To64(const Layout& from, const void* source, const Layout& to, void* target)
{
    // The target may still hold an earlier message, whose values must not show through in the new
    // one.
    Reset(to, target);
    Convert(from, source, to, target, ConvertItem);
}

void ProtocolTools::ItemInfoTo64(const ITEM_INFO& from, ITEM_INFO_64& to)
{
    // This copies the plain fields and the extension as it is; the rest only replaces the
    // extension where it has to become an Equip64.
    Convert(from, to);
    const size_t size = ExtensionOf(from).size();
    // Size 0 goes on: the item then gets the extension of a default Equip, so handlers of the new
    // form find a full record.
    if (size != 0 && size < kEquipSize)
        return; // a gold bag, a skill book: the same in both forms
    Equip old;
    Equip64 equip;
    ReadExtension(from, old);
    Convert(old, equip);
    WriteExtension(to, equip);
}

ROLE_INFO_LOCAL ProtocolTools::ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(const ROLE_BRIEF_INFO& from)
{
    // Fills the base part only; delete_time keeps its default of 0, as this list has none.
    return {from};
}

ROLE_INFO_LOCAL ProtocolTools::ROLE_BRIEF_INFO_to_ROLE_INFO_LOCAL(const pb::ClientDB::ROLE_BRIEF_INFO& from)
{
    ROLE_INFO_LOCAL role;
    role.guid = from.guid();
    role.name = common::CleanUtf8(from.name());
    // The casts keep the low bits, as the fields of the plain record are this narrow: a head of
    // 70000 becomes 70000 - 65536 = 4464.
    role.head = u16(from.head());
    role.level = from.level();
    role.status = u8(from.status());
    role.job = u8(from.job());
    role.hair = u8(from.hair());
    role.hair_color = u8(from.hair_color());
    role.gender = u8(from.gender());
    role.weapon = u16(from.weapon());
    role.clothes = u16(from.clothes());
    role.gssvrid = from.gssvrid();
    role.delete_time = from.delete_time();
    return role;
}

// The value carries its own length: a u16 byte count, then the data. "abc" becomes 3, 0, 'a', 'b',
// 'c'. The count holds 16 bits, so size must stay below 65536; the callers pass at most 1023.
PARAM_INFO ProtocolTools::Parameter(u8 type, const void* data, size_t size)
{
    PARAM_INFO parameter;
    parameter.type = type;
    parameter.value.resize(2 + size);
    const u16 count = u16(size);
    std::memcpy(parameter.value.data(), &count, 2);
    std::memcpy(parameter.value.data() + 2, data, size);
    return parameter;
}

PARAM_INFO ProtocolTools::GetParmInfo(std::string_view text)
{
    // The cut is made by bytes, not characters. Type 9 follows the types 1 to 8 that the template
    // in the header gives to numbers.
    text = common::Utf8Prefix(text, 1023);
    return Parameter(9, text.data(), text.size());
}

} // namespace protocol
