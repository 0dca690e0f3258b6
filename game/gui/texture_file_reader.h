// Whole picture files as textures, fetched first where they have an address. Main thread only.
#pragma once

#include "game/base/delegate.h"
#include "game/base/singleton.h"

#include "engine/gfx/texture.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class TextureFileReader : public Singleton<TextureFileReader> {
public:
    // The texture is none for a failure, which is told.
    using CallBack = Delegate<void(const std::string& path, std::shared_ptr<engine::Texture> texture)>;

    // All who wait for the same file are called by the first reading of it. With an address, a file that isn't there is
    // downloaded first.
    void LoadAsyn(std::string_view url, const std::string& savePath, CallBack endCall);
    // Not wanted any more.
    void UnLoad(const std::string& savePath, const CallBack& callBack);

private:
    void Read(const std::string& path);
    void CallInvoke(const std::string& path, const std::shared_ptr<engine::Texture>& texture);

    std::map<std::string, std::vector<CallBack>> ActionDic; // by path
};
