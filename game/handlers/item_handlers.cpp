#include "game/handlers/item_handlers.h"

#include "game/framework/managers.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/script_words.h"
#include "game/player/game_proc.h"
#include "game/protocol/game_codes.h"
#include "game/protocol/handlers.h"
#include "game/protocol/item_messages.h"
#include "game/roles/role_data.h"
#include "game/roles/role_item.h"
#include "game/roles/role_manager.h"
#include "game/stores/game_item_data.h"
#include "game/stores/item_util.h"
#include "game/util/values/custom_map.h"

#include <algorithm>

namespace {

using namespace protocol;

GameItemData& Store()
{
    return GameItemData::Instance();
}

template <class Message>
void OnRecv_NewItem(Message& message)
{
    ItemUtil::CheckEquipPropName(message.info);
    Store().AddItem(message.info);
    GameProc::Instance().PlayPickupAnimation(message.info.guid);
}

void OnRecv_ItemUpdateNtf64(ItemUpdateNtf64& ntf)
{
    ItemUtil::CheckEquipPropName(ntf.info);
    Store().OnUpdataItem(ntf.info);
    TellScripts(LUA_EVENT_ONITEMUPDATE, ntf.info.guid);
}

void OnRecv_ItemAttrNtf(ItemAttrNtf& ntf)
{
    Store().ChangeItem(ntf.item_guid, ntf.attr_name, ntf.attr_value);
    TellScripts(LUA_EVENT_ONITEMATTRCHANGE, ntf.item_guid, ntf.attr_name);
}

void Destroy(u64 guid)
{
    Store().OnReciveDelItem(guid);
    TellScripts(LUA_EVENT_ONITEMDESTROY, guid);
}

void OnRecv_ItemBind(ItemBind& bind)
{
    if (Store().GetItemInfoByID(bind.item_guid))
        Store().ChangeItem(bind.item_guid, item_att_is_bound, 1);
}

void OnRecv_ItemSplit(ItemSplit& split)
{
    if (!Store().GetItemInfoByID(split.item_guid))
        return;
    Store().ChangeItem(split.item_guid, item_att_amount, split.item_amount);
    Store().ChangeItem(split.item_guid, item_att_pos, split.dest_site);
}

void ChangeCustomData(const CUSTOM_INFO& info, uint64_t guid)
{
    CustomMap values;
    if (!values.Deserialize(info))
        return;
    if (const ITEM_INFO_64* const item = Store().GetItemInfoByID(guid)) {
        CustomMap all;
        all.Deserialize(item->custom);
        all.Merge(values);
        CUSTOM_INFO custom;
        if (all.Serialize(custom)) {
            Store().SetCustom(guid, custom);
            Store().OnUpdataItem(*item);
        }
    }
    int32_t color = 0;
    if (auto* const ground = dynamic_cast<RoleItem*>(Managers::Role()->FindRole(guid));
        ground && values.GetInt("__item_color", color)) {
        ground->m_ItemNameColorFromAppearNtf = RDColor(uint32_t(color));
        ground->ReDrawName();
    }
}

} // namespace

void HandleItemMessages()
{
    RoleData::ItemCustomData.Fill(ChangeCustomData);
    Handlers::On<ItemAddAck64>(OnRecv_NewItem<ItemAddAck64>);
    Handlers::On<ItemTipNtf64>(OnRecv_NewItem<ItemTipNtf64>);
    Handlers::On<ItemUpdateNtf64>(OnRecv_ItemUpdateNtf64);
    Handlers::On<ItemAttrNtf>(OnRecv_ItemAttrNtf);
    Handlers::On<ItemDestroyAck>([](ItemDestroyAck& ack) { Destroy(ack.item_guid); });
    Handlers::On<ItemBatchDestroyNtf>([](ItemBatchDestroyNtf& ntf) { std::ranges::for_each(ntf.guids, Destroy); });
    Handlers::On<ItemBind>(OnRecv_ItemBind);
    Handlers::On<ItemSplit>(OnRecv_ItemSplit);
    Handlers::On<ItemCustomNtf>([](ItemCustomNtf& ntf) { Store().SetCustom(ntf.item_guid, ntf.info); });
    Handlers::On<PickUpTriggerItemSpaceFull>(
        [](PickUpTriggerItemSpaceFull& ntf) { Managers::Role()->m_NeedIgnoreItems.insert(ntf.id); });
}
