#include "game/windows/trade/cbg_item_sale.h"

#include "common/digest.h"
#include "common/encoding.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/mouse_manager.h"
#include "game/net/http_client_manager.h"
#include "game/net/net_module.h"
#include "game/platform/urls_manager.h"
#include "game/player/player_self.h"
#include "game/protocol/treasure_house.h"
#include "game/protocol/treasure_house_messages.h"
#include "game/resources/resource_manager.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"

#include "engine/gfx/sprite_picture.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

constexpr const char *kCell = "BottomMineWnd\\BM_Item", *kPrice = "BottomMineWnd\\BM_PriceEdit",
                     *kCount = "BottomMineWnd\\BM_ItemCountEdit", *kIncome = "BottomMineWnd\\BM_CanGetPrice",
                     *kPreview = "ShowCapTipWnd", *kScroll = "ShowCapTipWnd\\ShowCapTipScrollWnd",
                     *kTip = "ShowCapTipWnd\\ShowCapTipScrollWnd\\ShowCapTipImg";
constexpr uint32_t kMaxPrice = 5'000'000, kMinPrice = 100; // hundredths

// The address in the picture service's answer; empty without one.
std::string AddressIn(const std::optional<std::string>& data)
{
    const auto read = nlohmann::json::parse(data.value_or(""), nullptr, false);
    if (!read.is_object() || !read.contains("result") || !read["result"].is_object())
        return {};
    const auto url = read["result"].find("url");
    return url != read["result"].end() && url->is_string() ? url->get<std::string>() : "";
}

// What of it is a price, or the beginning of one: "50,000" is 50000.
std::string Readable(std::string_view typed)
{
    std::string price;
    for (const char sign : typed) {
        price += sign;
        if (!ReadPrice(sign == '.' ? price + "0" : price))
            price.pop_back();
    }
    return price;
}

std::string PictureService(const char* path)
{
    return UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::CBG_TIP_IMAGE) + "/api/services/game/goodsGame/" + path;
}

} // namespace

CbgItemSale::CbgItemSale(RDWndBase& window, std::function<bool()> isOpen)
    : m_window(window), m_isOpen(std::move(isOpen)), m_EnableUploadTip(GameStatus::Instance().m_CangbaogeStatus > 1)
{
    if (RDWndItemCtrl* const cell = Cell()) {
        cell->m_EnableCompareTips = false;
        cell->m_RButtonUse = cell->m_LDBButtonUse = false;
        if (!cell->GetItemData())
            cell->SetItemDataAutoManager(true);
        cell->SetDragItemIn(true);
        cell->SetOnItemMoveIn([this](EventDataD&) { OnMoved(); });
        cell->SetOnItemMoveOut([this](EventDataD&) { OnMoved(); });
        cell->SetOnLButtonUp([this](EventDataD&) { // dropped on it; it stays in the bag
            const ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
            if (!carried.HasData() || carried.Type != GUIITEM_ITEM || !carried.GUIDInvalidata())
                return;
            Cell()->SetItemInfoData(carried);
            MouseManager::Instance().RestoreDrag();
        });
    }
    const auto on = [&](const char* path, int event, void (CbgItemSale::*call)()) {
        m_window.OnChild(path, event, [this, call] { (this->*call)(); });
    };
    on(kPrice, str_change, &CbgItemSale::OnPrice);
    on("BottomMineWnd\\BM_SellBtn", mouse_lbClick, &CbgItemSale::Sell);
    on("ShowCapTipWnd\\OkBtn", mouse_lbClick, &CbgItemSale::Confirm);
    on("ShowCapTipWnd\\RefreshBtn", mouse_lbClick, &CbgItemSale::Refresh);
    if (RDWndBase* const count = m_window.GetChildM(kCount)) {
        if (auto* const edit = dynamic_cast<RDWndEdit*>(count))
            edit->SetCanEdit(false);
        count->SetOnPress([](EventDataD&) {
            MessageBox::Tell("不支持修改数量，为避免商品上架后数量显示有出入，请在背包内整理好物品数量后再上架！");
        });
    }
    if (const RDWndBase* const scroll = m_window.GetChildM(kScroll))
        m_ShowCapTipScrollWndOldPos = scroll->GetPosM();
}

CbgItemSale::~CbgItemSale()
{
    if (m_loading)
        ResourceManager::Instance().UnLoadAsset<engine::Sprite>(m_loading, {this, &CbgItemSale::OnIcon});
}

RDWndItemCtrl* CbgItemSale::Cell() const
{
    return m_window.Part<RDWndItemCtrl>(kCell);
}

const ItemGUIData* CbgItemSale::Item() const
{
    const RDWndItemCtrl* const cell = Cell();
    return cell && cell->HasItem() && cell->GetItemData()->ItemGUID != 0 ? cell->GetItemData() : nullptr;
}

// ---- What lies in the cell

void CbgItemSale::OnMoved()
{
    m_offer.reset();
    m_tip.clear();
    m_icon.clear();
    m_window.ShowChild(kPreview, false);
    const ItemGUIData* const item = Item();
    m_window.SetChildText(kCount, std::to_string(item ? item->ItemCount : 0));
    if (!item || !m_EnableUploadTip || !m_window.GetChildM(kPreview))
        return;
    CaptureTip();
    if (m_loading)
        ResourceManager::Instance().UnLoadAsset<engine::Sprite>(m_loading, {this, &CbgItemSale::OnIcon});
    m_loading = item->ImageID;
    ResourceManager::Instance().LoadAssetAsync<engine::Sprite>(m_loading, {this, &CbgItemSale::OnIcon});
}

void CbgItemSale::CaptureTip()
{
    constexpr int kPasses = 5;
    if (RDWndBase* const scroll = m_window.GetChildM(kScroll))
        scroll->SetPosM(m_ShowCapTipScrollWndOldPos.x, m_ShowCapTipScrollWndOldPos.y);
    Cell()->SetCapture();
    m_DelayCapture = kPasses;
}

void CbgItemSale::Step()
{
    if (m_DelayCapture > 0 && --m_DelayCapture == 0 && Item())
        KeepTip();
}

void CbgItemSale::KeepTip()
{
    const std::optional<std::string> png = Cell()->CaptureCamera();
    if (!png)
        return;
    m_tip = *png;
    if (auto* const shown = m_window.Part<RDWndImage>(kTip))
        shown->SetDrawData(m_tip);
}

void CbgItemSale::OnIcon(int64_t id, std::shared_ptr<engine::Sprite> sprite)
{
    if (id == std::exchange(m_loading, 0) && sprite)
        m_icon = engine::PictureOf(*sprite).EncodePng();
    if (sprite)
        ResourceManager::Instance().Destroy(sprite);
}

// ---- The price

void CbgItemSale::OnPrice()
{
    RDWndBase& field = *m_window.GetChildM(kPrice);
    const std::string typed = field.GetTextM();
    if (const std::string price = Readable(typed); price != typed) {
        field.SetTextM(price); // comes back here

        const bool hasWords = typed.find_first_not_of("0123456789., ") != typed.npos; // "3万" or "3w" isn't 3
        if (hasWords && !price.empty())
            MessageBox::Tell("价格请用数字写全，单位是元");
        return;
    }
    if (typed.empty())
        return m_window.SetChildText(kIncome, "");
    if (typed.ends_with('.'))
        return; // more is to come
    const uint32_t read = ReadPrice(typed).value_or(0);
    const uint32_t price = std::clamp(read, kMinPrice, kMaxPrice);
    if (price != read) {
        field.SetTextM(std::to_string(price / 100)); // comes back here
        return MessageBox::Tell((read > price ? "上架价格不可超过" : "上架价格不可低于") + PriceText(price));
    }
    const uint32_t fee = (price + 5) / 10; // a tenth
    m_window.SetChildText(kIncome, fmt::format("预计手续费:{}  预计收益:{}", PriceText(fee), PriceText(price - fee)));
}

// ---- Selling

void CbgItemSale::Sell()
{
    constexpr uint32_t kPause = 5000;
    constexpr int kLowestLevel = 10;
    const RDWndBase* const field = m_window.GetChildM(kPrice);
    const PlayerSelf* const player = PlayerSelf::Get();
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (!m_isOpen() || !Cell())
        return;
    if (m_NowCangbaogeSellItem && now - *m_NowCangbaogeSellItem < kPause) {
        m_NowCangbaogeSellItem = now;
        return MessageBox::Tell("您的操作频率过快，请稍后重试");
    }
    const ItemGUIData* const item = Item();
    if (!item || !GameItemData::Instance().GetItemInfoByIDNoTemp(item->ItemGUID)) // it may be sold and still shown
        return ChatDataMgr::Instance().AddSystemInfo("请放入上架的物品");
    if (!field || !player)
        return;
    const uint32_t price = ReadPrice(field->GetTextM()).value_or(0);
    if (price < kMinPrice || price > kMaxPrice)
        return MessageBox::Tell(price == 0          ? "请输入上架价格"
                                : price < kMinPrice ? "输入价格低于下限"
                                                    : "输入价格超过上限");
    if (player->GetProperty(role_level) < kLowestLevel)
        return MessageBox::Tell(fmt::format("等级不足{}级不可上架", kLowestLevel));
    ++m_offers;
    m_offer = Offer{.item = item->ItemGUID, .icon = item->ImageID, .price = price, .count = item->ItemCount};
    if (!m_EnableUploadTip || !m_window.GetChildM(kPreview)) {
        m_offer->tipUrl = m_offer->iconUrl = "";
        return Send();
    }
    m_window.ShowChild(kPreview, true);
    KeepTip();
}

void CbgItemSale::Refresh()
{
    if (m_isOpen() && Item())
        CaptureTip();
}

// The player has seen the picture. The market keeps pictures that it has had before.
void CbgItemSale::Confirm()
{
    if (!m_isOpen() || !m_offer)
        return;
    const auto keep = [this, offer = m_offers](std::optional<std::string> Offer::* into) {
        return [this, offer, into](const std::string& address) {
            if (!m_offer || offer != m_offers)
                return;
            *m_offer.*into = address;
            Send();
        };
    };
    Upload(std::to_string(m_offer->icon), m_icon, keep(&Offer::iconUrl));
    Upload(std::to_string(m_offer->item), m_tip, keep(&Offer::tipUrl));
}

void CbgItemSale::Upload(const std::string& key, const std::string& png, Uploaded done)
{
    const auto tell = [](std::string_view text) { ChatDataMgr::Instance().AddSystemInfo(text); };
    if (png.empty())
        return tell("图片不存在");
    const std::string hash = common::Md5HexUpper(common::CleanUtf8(png));
    const WndRef window = &m_window;
    HttpClientManager& web = HttpClientManager::Instance();
    web.Post(PictureService("IsTipsExist"), nlohmann::json{{"hashCode", hash}}.dump(), "IsTipsExist" + key,
             {{"Content-Type", "application/json"}},
             [=](int code, const std::string&, const std::string&, const std::optional<std::string>& data) {
                 if (!window.Get())
                     return;
                 if (code != 200 || !data || data->empty())
                     return tell("检查图片是否已经上传过失败，请稍后再试");
                 if (const std::string address = AddressIn(data); !address.empty()) {
                     CDebug::Log("The market has the picture {0} already", key);
                     return done(address);
                 }
                 HttpClientManager::Instance().UploadFile(
                     PictureService("UploadTips"), png, "UploadTips" + key, {},
                     [=](int code, const std::string&, const std::string&, const std::optional<std::string>& data) {
                         const std::string address = code == 200 ? AddressIn(data) : "";
                         CDebug::Log("The picture {0} {1}", key,
                                     address.empty() ? "didn't arrive" : "has been uploaded");
                         if (window.Get())
                             address.empty() ? tell("图片上传失败，请稍后再试") : done(address);
                     });
             });
}

// Once both pictures are there, and the thing still lies where it lay.
void CbgItemSale::Send()
{
    if (!m_offer->tipUrl || !m_offer->iconUrl)
        return;
    const Offer offer = *std::exchange(m_offer, {});
    m_window.ShowChild(kPreview, false);
    const ItemGUIData* const item = Item();
    const ITEM_INFO_64* const record = GameItemData::Instance().GetItemInfoByIDNoTemp(offer.item);
    if (!m_isOpen() || !item || item->ItemGUID != offer.item || !record || record->amount != offer.count)
        return;
    m_NowCangbaogeSellItem = TimerManager::Instance().g_curTime;
    Modules::Net()->Send(
        CangBaoGeSellItemReq3{offer.item, offer.price, offer.count, CbgPictures(*offer.tipUrl, *offer.iconUrl)});
}
