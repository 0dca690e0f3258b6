// What the player knows of families: his own one with its members, titles, friends and foes, those that he may join,
// and who is at war. Also what he asks of them.
//
// The handlers of messages call OnRecv_…; then whoever shows some of it is told:
//
//     class FamilyListWnd : public GameWindow, private FamilyView { ... };
//
// Answers of the scripts (LuaScriptCallbackTag) come behind that. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/observer.h"
#include "game/base/ordered_map.h"
#include "game/base/owner.h"
#include "game/stores/family_wars.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace pb::ClientCS {
class GetFamilyMemberListAck;
}

// Bits, which a request may add up.
enum eFamilyInfoReqType : uint32_t {
    eFamilyInfoReq_Notice = 1,
    eFamilyInfoReq_Message = 2,
    eFamilyInfoReq_Title = 4,
    eFamilyInfoReq_Member = 8,
    eFamilyInfoReq_Enemy = 16,
    eFamilyInfoReq_Ally = 32,
    eFamilyInfoReq_Apply = 64,
    eFamilyInfoReq_BasicInfo = 128,
    eFamilyInfoReq_FamilyList = 256,
    eFamilyInfoReq_MemberOL = 512, // who is there now
    eFamilyInfoReq_Allmember = 2048,
};
enum eFamilyInfoChgType : uint32_t {
    eFamilyInfoChg_Notice = 1,
    eFamilyInfoChg_Info = 2,
    eFamilyInfoChg_Title = 4,
    eFamilyInfoChg_Member = 8,
    eFamilyInfoChg_Enemy = 16,
    eFamilyInfoChg_Ally = 32,
    eFamilyInfoChg_Apply = 64,
    eFamilyInfoChg_BasicInfo = 128,
};

// Which entries of a list are wanted.
struct FamilyInfoReqParamD {
    uint32_t start_index = 0, req_count = 10, title_id = 0;
    std::string info = {}; // members whose names have it
};

struct FamilyBasicInfoD {
    uint64_t family_guid = 0; // 0: the player has none
    std::string name;
    uint32_t members_num = 0, create_time = 0; // seconds since 1970
    uint8_t self_title_id = 0;
};

// A page of a longer list.
template <class Item>
struct FamilyPage {
    int32_t total_num = 0, first_index = 0;
    std::vector<Item> items;

    const Item* At(int row) const { return row >= 0 && size_t(row) < items.size() ? &items[size_t(row)] : nullptr; }
};

// The numbers of families by their names.
using FamilyRelations = OrderedMap<std::string, uint64_t>;

// Whoever shows some of it, while he lives.
enum class FamilyPart { BasicInfo, Titles, Notice, Message, Relations, Members, MemberNews, Appliers, List };
class FamilyView : public Observer<FamilyView> {
public:
    virtual ~FamilyView() = default;
    // Of MemberNews nothing is known but that somebody came, went or has another title.
    virtual void OnFamilyChanged(FamilyPart part) = 0;
};

class FamilyDataMgr : public OwnedStore<FamilyDataMgr, Owner::Role>, public FamilyWars {
public:
    static constexpr uint32_t FAMILY_APPLIER_PAGE_SIZE = 10; // and of the list of families
    static constexpr uint32_t FAMILY_MEMBER_PAGE_SIZE = 24;
    // The lower numbers are given: 0 is none, 1 leads the family, 2 helps with it.
    enum Title : uint8_t { None, Leader, Deputy, FirstFree = 4, TitleCount = 20 };

    // ---- What there is

    const FamilyBasicInfoD& GetBasicInfo() const { return m_FamilyBasicInfo; }
    bool HasFamily() const { return m_FamilyBasicInfo.family_guid != 0; }
    uint8_t GetSelfTitleID() const { return m_FamilyBasicInfo.self_title_id; }
    bool IsManager() const { return HasFamily() && (GetSelfTitleID() == Leader || GetSelfTitleID() == Deputy); }
    std::string GetSelfTitleName() const;
    const std::string& GetNotice() const { return m_Notice; }
    const std::string& GetFamilyMessage() const { return m_FamilyMessage; } // what happened, a line for each

    const std::map<uint8_t, std::string>& GetTitles() const { return m_FamilyTitles; }
    std::string GetTitleNameByTitleID(uint32_t title) const;

    const std::vector<protocol::MEMBER_INFO>& GetMembers() const { return m_FamilyMembers; } // a page of them
    const protocol::MEMBER_INFO* GetMemberInfoByName(std::string_view name) const;
    int32_t GetTotalMemberNum() const { return m_TotalMemberNum; }

    const FamilyRelations& GetAllys() const { return m_FamilyAllys; }
    const FamilyRelations& GetEnemies() const { return m_FamilyEnemies; }
    uint64_t GetFamilyGUIDByName(const std::string& name) const; // of a friend or foe; 0 for others
    bool IsFamilyWarAlly(const std::string& family) const { return m_FamilyAllys.Contains(family); }

    const FamilyPage<protocol::FAMILY_APPLY_INFO>& GetFamilyList() const { return m_FamilyList; }
    const FamilyPage<protocol::APPLICANTS_INFO>& GetApplierList() const { return m_FamilyApplierList; }

    // ---- Life

    void InitFamilyData();                  // asks for the own family
    void ClearFamilyData();                 // he has none any more; the wars go on
    void InitMessage(std::string text);     // all that happened so far
    void AddMessage(std::string_view text); // one more line
    void UpdateNotice(std::string text);
    // Without a family it opens or closes the list of those that one can join, when it may.
    bool CheckHasFamily(bool showFamilyList);
    static void OpenFamilyWindow(); // or closes it, or the list
    static void CloseFamilyPanel();

    // ---- Requests. Those that answer a truth value tell the player what is wrong when it is false.

    void FamilyInfoReqSend(uint32_t types, const FamilyInfoReqParamD& page = {.req_count = 0});

    void FamilyApplierAcceptRefuseReq(uint64_t player, bool accepts);
    void FamilyClearApplierListReq(); // refuses those of the page, after a question
    void FamilyInviteReqSend(const std::string& player);

    enum Relation : uint8_t { Ally = 1, Enemy = 2 };
    bool FamilyAddAllyOrEnemyReq(Relation relation, const std::string& family);
    void FamilyDeleteAllyEnemyReq(const std::string& family);

    void FamilyNoticeEditReq(const std::string& notice);

    bool FamilyCreateReq(const std::string& name);
    int GetAvailableTitleID(bool isEdit) const; // -1 when all are taken
    bool FamilyTitleCreateReq(const std::string& name);
    bool FamilyTitleEditReq(uint8_t title, const std::string& name);
    void FamilyTitleDelReq(uint8_t title);
    void FamilyTitleAwardReq(uint64_t player, uint8_t title);
    void FamilyTitleRepealReq(uint64_t player) { FamilyTitleAwardReq(player, None); }

    void FamilyMemberDelReq(uint64_t player);
    void FamilyQuitReq(); // asks, then asks for parting words
    bool FamilyQuitReqEx(const std::string& words);
    void FamilyDismissReq();

    // ---- What the servers say

    void OnRecv_FamilyBaseInfoAck(const protocol::FamilyBaseInfoAck& ack);
    void OnRecv_FamilyTitlesAck(const protocol::FamilyTitlesAck& ack);
    void OnRecv_FamilyMemberAck(const protocol::FamilyMembersAck& ack);
    void OnRecv_GetFamilyMemberListAck(const pb::ClientCS::GetFamilyMemberListAck& ack);
    void OnRecv_FamilyAllyAck(const protocol::FamilyAllyAck& ack);
    void OnRecv_FamilyEnemyAck(const protocol::FamilyEnemyAck& ack);
    void OnRecv_FamilyApplierAck(protocol::FamilyJoinListAck& ack);
    void OnRecv_FamilyListNtfAck(protocol::FamilyListNtfAck& ack);
    void OnRecv_CancelFamilyJoinAck(const protocol::CancelFamilyJoinAck& ack);
    void OnRecv_FamilyInfoChgNtf(uint32_t changes);
    void OnRecv_FamilyLeaveNtf(const protocol::FamilyLeaveNtf& ntf);
    void OnRecv_FamilyCreateNtf();                                         // what is the new family's name?
    void OnRecv_FamilyInviteNtf(uint64_t family, const std::string& name); // does he want to join it?
    void OnRecv_FamilyAddAllyVerify(const std::string& family);            // does he want it as an ally?
    void OnRecv_FamilyWarNtf(const protocol::RunningFamilyWarNtf& ntf);
    void OnRecv_CastleWarNtf(const protocol::CastleNtf& ntf) { SetCastles(ntf.castles); }
    void OnRecv_FamilyAllyTableNtf(const protocol::FamilyAllyTableNtf& ntf) { ChangeAlliances(ntf); }

    // What the player's role shows. Set by the room of roles' messages.
    static inline Door<void(const std::string& name)> SetSelfFamilyName{"the family's name over the player's head"};
    static inline Door<void(const std::string& title)> SetSelfFamilyTitle{"the family's title over the player's head"};

private:
    static void Changed(FamilyPart part);
    void SetTotalMemberNum(int32_t total, int32_t shown);
    void SetRelations(const std::vector<protocol::FAMILY_INFO>& families, FamilyRelations& own, FamilyRelations& other);

    FamilyBasicInfoD m_FamilyBasicInfo;
    std::string m_Notice, m_FamilyMessage;
    std::map<uint8_t, std::string> m_FamilyTitles;
    std::vector<protocol::MEMBER_INFO> m_FamilyMembers;
    int32_t m_TotalMemberNum = 0;
    FamilyRelations m_FamilyAllys, m_FamilyEnemies;
    FamilyPage<protocol::APPLICANTS_INFO> m_FamilyApplierList;
    FamilyPage<protocol::FAMILY_APPLY_INFO> m_FamilyList;
    bool m_ReqApplierListDelay = false; // several are being refused
};
extern template class Singleton<FamilyDataMgr>;
