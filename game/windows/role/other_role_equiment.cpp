#include "game/windows/role/other_role_equiment.h"

#include "game/data/item_tables.h"
#include "game/data/prohibited_words.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/net/net_module.h"
#include "game/roles/role_data.h"
#include "game/roles/role_manager.h"
#include "game/stores/chat_sending.h"
#include "game/stores/friend_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/player_requests.h"
#include "game/util/guid_utility.h"

using namespace protocol;

namespace {

const bool s_fillsShowEquipment =
    GUIFormManager::Know<OtherRoleEquiment>() && RoleData::ShowEquipment.Fill([](const PlayerQueryNtf64& player) {
        GUIFormManager& windows = GUIFormManager::Instance();
        windows.ShowClass<OtherRoleEquiment>();
        if (auto* const window = windows.GetClass<OtherRoleEquiment>())
            window->ShowPlayer(player);
    });

} // namespace

OtherRoleEquiment::OtherRoleEquiment(const std::string& ID)
    : EquimentPage(ID, UIManager::The().GetDeskTopM(), Whose::Other)
{
    AddFlagsM(flg_wndBase_autoTop);
    SetMoveWithLBM();
    SetIsESCClose(true);
    DoDialogOpen();
    if (RDWndBase* const frame = Part("GUI_2"))
        frame->SetCanRevMsg(false);
    MakeLabel("RoleLevel");
    MakeLabel("RoleName");
    OnChildClick("Close", [this] { CloseM(); });
    OnChildClick("Friend", [this] {
        if (const PlayerSelf* const self = PlayerSelf::Get(); self && m_PlayerName != self->name())
            FriendDataMgr::ReqForAddFriend(m_PlayerName);
    });
    OnChildClick("Trade", [this] { PlayerRequests::Trade(m_PlayerGuid); });
    OnChildClick("PrivateTalk", [this] { ChatSending::StartPrivateChat(m_PlayerName); });
    OnChildClick("FashionBtn", [this] { OpenWindowScript(*this, "OtherFashionEquiment"); });
    ClearRoleEquipItem();
}

void OtherRoleEquiment::OnDestroy()
{
    ClearRoleEquipItem();
    GUIDataManager::Instance().m_TarRoleGUID = 0;
    DoDialogClose();
    EquimentPage::OnDestroy();
}

void OtherRoleEquiment::ShowPlayer(const PlayerQueryNtf64& player)
{
    BringTopM();          // above what is open, and below what is opened later
    ClearRoleEquipItem(); // he may have taken something off since
    SetPlayerInfo(player);
    SetEquiement(player.item_info);
    UpdateDataTOGUI();
    const Player* const there = Managers::Role()->GetPlayerByGuid(m_PlayerGuid);
    ShowEffects(there ? there->EquipMagic() : EquipmentEffects());
}

// Whoever is in view is shown with his own hair.
void OtherRoleEquiment::SetPlayerInfo(const PlayerQueryNtf64& player)
{
    m_PlayerGuid = GUIDataManager::Instance().m_TarRoleGUID = player.player_guid;
    m_PlayerName = player.name;
    const RoleManager& roles = *Managers::Role();
    const Player* const there = roles.GetPlayerByGuid(m_PlayerGuid);
    const bool isDummy = GUIDUtility::IS_DUMMY_GUID(m_PlayerGuid);
    ShowFigure(player.gender, player.job, there ? there->GetRealHair() : CRoleProperty::GetHairModel(player.gender, 0));
    SetChildText("RoleLevel", std::to_string(player.level));
    SetChildText("RoleName", player.name);
    if (RDWndBase* const name = Part("RoleName"))
        name->SetTextColorM(isDummy ? roles.m_HeroNameColor.Color() : 0xffffffff);
    if (!isDummy)
        ShowFamily(player.family_name, player.family_title);
    else
        ShowFamily(there ? ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(there->name()) : std::string(), {});
    for (const char* const button : {"Friend", "Trade", "PrivateTalk"}) // nobody answers for a hero
        EnableChild(button, !isDummy);
    ShowEmptyPlaces(player.gender);
}

void OtherRoleEquiment::SetEquiement(const std::vector<ITEM_INFO_64>& items)
{
    for (const ITEM_INFO_64& item : items)
        if (ItemGUIDataCL* const slot = Things().At(item.site)) {
            m_EquimentItem.push_back(item.guid);
            GameItemData::Instance().AddTempItem(item);
            slot->ItemGUID = item.guid;
            slot->ItemID = item.id;
            slot->ItemCount = item.amount;
            const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
            slot->ImageID = row ? row->Icon : 0;
        }
    ForEachCell([](RDWndItemCtrl& cell) { cell.m_bTipsShowInTop = true; });
}

void OtherRoleEquiment::ClearRoleEquipItem()
{
    for (const uint64_t item : std::exchange(m_EquimentItem, {}))
        GameItemData::Instance().DelTempItem(item);
    Things().ClearData();
}
