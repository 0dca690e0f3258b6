// Each case begins as in a process of its own: without the files, rows and people that others left.
#include "game/base/owner.h"
#include "game/base/timer_manager.h"
#include "game/data/table_lists.h"
#include "game/gui/color_utility.h"
#include "game/index/font_config.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/protocol/tunnel.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/audio_setting.h"
#include "game/settings/basic_setting.h"
#include "game/settings/graphics_setting.h"
#include "game/settings/item_setting.h"
#include "game/settings/setting_lists.h"
#include "game/settings/settings_group.h"
#include "game/util/tables/idata_pool.h"
#include "game/util/tables/load_manager.h"

#include "engine/core/device.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

class AsNew : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override { m_colours = ColorUtility::COLORTABLE; }
    void OnTestStart(const testing::TestInfo&) override
    {
        std::error_code ignored;
        SettingsFile::WriteChanged(); // or they would be written later
        for (SettingsFile* const group : std::initializer_list<SettingsFile*>{
                 &GameBasicConfigDataPool::Instance(), &GameAudioConfigDataPool::Instance(),
                 &GameGraphicsQualityConfigDataPool::Instance(), &GameItemConfigDataPool::Instance()})
            group->Reset(); // of the device; the others go with the role
        std::filesystem::remove_all(engine::Folders::Data(), ignored);
        Leave(Owner::Account);
        GameStatus& status = GameStatus::Instance();
        status.m_PlayerSelfName = status.m_UserNameStr = status.m_UserTockenStr = {};
        for (size_t i = 0; i < m_colours.size(); ++i)
            ColorUtility::SetTableColor(int(i), m_colours[i]);
        CloudMode::CloudClient = CloudMode::CloudUnRenderImages = false;
        CloudConfig::Instance().set_cloud_game_config_file("");
        protocol::Tunnel::Clear();
        LuaManager::Instance().ClearLuaScripts();
        LuaGUIManager::Instance().Load(); // the packs are gone with the folder
        engine::Screen::targetFrameRate = 60;
        TimerManager::Instance().RDSetTickCount(); // others have put it forward
        TimerManager::Instance().m_FrameCount = 0;
        LoadManager::Instance().ForbiddenEnter = false;
        for (const auto* pools : {&DBDataPoolsInfo::GetDataPools(), &GameSettingDataPoolsInfo::GetDataPools()})
            for (IDataPool* const pool : *pools)
                pool->Clear();
        FontCfgDataPool::Instance().Clear();
    }

    std::array<RDColor, ColorUtility::COLORTABLE_COUNT> m_colours;
};

const bool s_listens = (testing::UnitTest::GetInstance()->listeners().Append(new AsNew), true);

} // namespace
