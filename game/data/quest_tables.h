// Who gives which quest, achievements, titles, and messages that are shown by number.
#pragma once

#include "game/util/tables/table_row.h"

// clang-format off
TABLE_ROW(NpcQuestBindingDB,
    (text,NpcKeyName)(u16,QuestId)(u8,Accept)(u8,Accomplish))

TABLE_ROW(AchievementDB,
    (u32,Id)(text,Name)(u16,Type)(u32,TypeId)(text,TypeName)(text,TypeDes)(text,AchDes)(u8,Gender)(u8,Job)
    (u16,AwardLevel)(u8,TriggerLevel)(u32,ExpAward)(u32,GoldAward)(u32,bindGoldAward)(text,ItemAward1)
    (u8,ItemAward1Num)(u8,Bind1)(text,ItemAward2)(u8,ItemAward2Num)(u8,Bind2)(text,ItemAward3)(u8,ItemAward3Num)
    (u8,Bind3)(text,ItemAward4)(u8,ItemAward4Num)(u8,Bind4)(u8,GloryOpen))

TABLE_ROW(CampaignDB,
    (u32,Id))

TABLE_ROW(TitleDB,
    (u16,Id)(text,Name)(text,KeyName)(u8,Size)(u8,Priority)(text,Tips)(text,TipsSource)(u8,TetelShow)
    (u8,HasShowName)(u32,TimeLimit)(text,ColorString))

TABLE_ROW(PromptDB,
    (u8,Type)(text,Content)(u32,Code))
// clang-format on

class NpcQuestBindingDBMgr : public GroupedTable<NpcQuestBindingDB, &NpcQuestBindingDB::NpcKeyName> {
public:
    static NpcQuestBindingDBMgr& Instance();
    NpcQuestBindingDBMgr();
    // The key names of who gives a quest and of who takes it back; empty when nobody does.
    const std::string& Giver(int quest) const;
    const std::string& Receiver(int quest) const;

private:
    const std::string& First(int quest, uint8_t NpcQuestBindingDB::* does) const;
};

class AchievementDBMgr : public KeyedTable<&AchievementDB::Id> {
public:
    static AchievementDBMgr& Instance();
    AchievementDBMgr();
};

class CampaignDBMgr : public KeyedTable<&CampaignDB::Id> {
public:
    static CampaignDBMgr& Instance();
    CampaignDBMgr();
};

class TitleDBMgr : public KeyedTable<&TitleDB::Id> {
public:
    static TitleDBMgr& Instance();
    TitleDBMgr();
};

// PromptDB::Type
enum class PromptKind : uint8_t { ChatLine = 1, SystemMessage, Question, ChannelLine, Notice };

class PromptDBMgr : public KeyedTable<&PromptDB::Code> {
public:
    static PromptDBMgr& Instance();
    PromptDBMgr();
};
