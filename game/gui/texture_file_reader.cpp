#include "game/gui/texture_file_reader.h"

#include "common/file.h"
#include "engine/core/clock.h"
#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/util/files/web_request_file_downloader.h"

#include <filesystem>

void TextureFileReader::LoadAsyn(std::string_view url, const std::string& savePath, CallBack endCall)
{
    ActionDic[savePath].push_back(std::move(endCall));
    std::error_code error;
    if (url.empty() || std::filesystem::exists(savePath, error))
        return Read(savePath);
    WebRequestFileDownloader().DownloadFileAsync(url, savePath)->OnCallback([this, savePath](auto& result) {
        if (!result.Failed())
            return Read(savePath);
        CDebug::LogError("{}", ErrorText(result.Exception()));
        CallInvoke(savePath, nullptr);
    });
}

void TextureFileReader::UnLoad(const std::string& savePath, const CallBack& callBack)
{
    const auto waiting = ActionDic.find(savePath);
    if (waiting != ActionDic.end() && std::erase(waiting->second, callBack) > 0 && waiting->second.empty())
        ActionDic.erase(waiting);
}

void TextureFileReader::Read(const std::string& path)
{
    Executors::RunAsyncNoReturn([this, path, own = std::make_shared<engine::OwnWork>()] {
        std::string error = "can't be read";
        std::optional<engine::Picture> picture;
        if (const std::optional<std::string> bytes = common::ReadFile(path))
            picture = engine::Picture::Decode(*bytes, error);
        if (!picture)
            CDebug::LogError("{}: {}", path, error);
        Executors::RunOnMainThread([this, path, picture = std::move(picture)]() mutable {
            CallInvoke(path, picture ? engine::Texture::Create(path, std::move(*picture)) : nullptr);
        });
    });
}

void TextureFileReader::CallInvoke(const std::string& path, const std::shared_ptr<engine::Texture>& texture)
{
    const auto waiting = ActionDic.extract(path);
    if (!waiting.empty())
        for (const CallBack& call : waiting.mapped())
            Guarded(path + ": ", [&] { call(path, texture); });
}
