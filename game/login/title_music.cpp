#include "game/login/title_music.h"

#include "game/framework/managers.h"
#include "game/lua/lua_manager.h"
#include "game/scene/sound_manager.h"

#include <string>
#include <utility>

namespace {

std::string s_playing;

void Play(const char* setting, const char* otherwise)
{
    const std::string path = LuaManager::Instance().GetLuaGlobal(setting, otherwise);
    SoundManager* const sounds = Managers::Sound();
    if (sounds && std::exchange(s_playing, path) != path)
        sounds->Play2D(path, SOUNDEFFECTTYPE_2D_BGM);
}

} // namespace

void PlayTitleMusic()
{
    Play("BGM_Title_Path", "Sound/Music/BGM_Title");
}

void PlayChooseRoleMusic()
{
    Play("BGM_XuanRen_Path", "Sound/Music/BGM_XuanRen");
}

void StopTitleMusic()
{
    if (std::exchange(s_playing, {}).empty())
        return;
    if (SoundManager* const sounds = Managers::Sound())
        sounds->StopBGM();
}
