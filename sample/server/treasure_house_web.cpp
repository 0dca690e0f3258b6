#include "sample/server/treasure_house_web.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"

#include <fmt/format.h>

#include <atomic>
#include <memory>
#include <mutex>

namespace sample {
namespace {

WebAnswer Say(const Json& answer)
{
    return {200, answer.dump(), "application/json; charset=utf-8"};
}

bool IsSigned(const WebQuery& query)
{
    const Json body = Json::parse(query.body, nullptr, false);
    return body.is_object() && body.contains("accountId") && body.contains("unixtime") && body.contains("sign") &&
           body["sign"] == common::Md5Hex(body["accountId"].dump() + body["unixtime"].dump() +
                                          common::CipherKeys::Get("treasure_house.key"));
}

// The only part of the form.
std::string FileIn(const std::string& form)
{
    const size_t begin = form.find("\r\n\r\n"), boundary = form.find("\r\n");
    const size_t end = begin == form.npos ? form.npos : form.find("\r\n" + form.substr(0, boundary), begin);
    return end == form.npos ? "" : form.substr(begin + 4, end - begin - 4);
}

class Pictures {
public:
    explicit Pictures(std::string place) : m_place(std::move(place)) {}

    WebAnswer Find(const WebQuery& query)
    {
        const Json body = Json::parse(query.body, nullptr, false);
        const std::string hash = body.is_object() ? body.value("hashCode", "") : "";
        const std::lock_guard lock(m_lock);
        return m_pictures.contains(hash) ? Say({{"result", {{"url", AddressOf(hash)}}}}) : Say({{"result", nullptr}});
    }
    WebAnswer Keep(const WebQuery& query)
    {
        const std::string png = FileIn(query.body);
        if (!png.starts_with("\x89PNG"))
            return Say({{"result", nullptr}});
        const std::string hash = common::Md5HexUpper(common::CleanUtf8(png));
        const std::lock_guard lock(m_lock);
        m_pictures[hash] = png;
        return Say({{"result", {{"url", AddressOf(hash)}}}});
    }
    WebAnswer Show(const WebQuery& query)
    {
        const std::string name = query.path.substr(query.path.rfind('/') + 1);
        const std::lock_guard lock(m_lock);
        const auto found = m_pictures.find(name.substr(0, name.find('.')));
        return found == m_pictures.end() ? WebAnswer{404, "there is no such picture"}
                                         : WebAnswer{200, found->second, "image/png"};
    }

private:
    std::string AddressOf(const std::string& hash) const { return m_place + hash + ".png"; }

    const std::string m_place;
    std::mutex m_lock;
    std::map<std::string, std::string> m_pictures;
};

// The client puts everything behind the "#", which never reaches the server: the page reads it itself.
constexpr const char* kPage = R"(<!doctype html><html lang="zh"><meta charset="utf-8"><title>浮灯洲宝库</title>
<style>body{background:#1c1712;color:#efe0bc;font:18px sans-serif;max-width:32em;margin:4em auto}
b{color:#ffc860}</style><h1>浮灯洲宝库</h1><p id="who"></p><p id="what"></p>
<script>const p=new URLSearchParams(location.hash.split('?')[1]||'');
who.innerHTML=p.get('accessCode')?'已登录：<b></b>':'请先从游戏里进入。';
if(who.firstElementChild)who.firstElementChild.textContent=p.get('userName');
what.textContent=p.get('goodsId')?'商品编号 '+p.get('goodsId')+'，在这里付款。':'这里是宝库的首页。'</script></html>)";

} // namespace

void ServeTreasureHouse(WebServer& web)
{
    const auto pictures = std::make_shared<Pictures>(web.Address() + "/market/pictures/kept/");
    const std::string service = "/market/pictures/api/services/game/goodsGame/";
    web.Handle(service + "IsTipsExist", [pictures](const WebQuery& query) { return pictures->Find(query); });
    web.Handle(service + "UploadTips", [pictures](const WebQuery& query) { return pictures->Keep(query); });
    web.Handle("/market/pictures/kept/", [pictures](const WebQuery& query) { return pictures->Show(query); });
    web.Handle("/market/pages", [](const WebQuery&) { return WebAnswer{200, kPage, "text/html; charset=utf-8"}; });

    const auto answer = [](const WebQuery& query, Json data) {
        return IsSigned(query) ? Say({{"code", 0}, {"data", std::move(data)}})
                               : Say({{"code", 403}, {"message", "签名不对。"}});
    };
    web.Handle("/market/api/services/app/Session/ZftScopeInfo",
               [answer](const WebQuery& query) { return answer(query, {{"showNewDescription", true}}); });
    web.Handle("/market/api/services/app/Session/ZftSignPreCheck",
               [answer, hasSigned = std::make_shared<std::atomic<bool>>(false)](const WebQuery& query) {
                   if (hasSigned->exchange(true))
                       return answer(query, {{"isNeedPrompt", false}});
                   return answer(
                       query,
                       {{"isNeedPrompt", true}, {"promptType", 2}, {"promptText", "出售前，请先签约收款的账号。"}});
               });
}

} // namespace sample
