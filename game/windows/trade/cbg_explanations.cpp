#include "game/windows/trade/cbg_explanations.h"

#include "game/platform/urls_manager.h"

#include <fmt/format.h>

#include <span>

namespace {

struct Answer {
    const char *question, *answer;
};

constexpr const char *kHowToSell = "在“我的交易”里放入背包中的道具，填写价格后上架。每个账号在每个区最多同时上架15件。",
                     *kWhatSells = "道具说明里写明可以交易、并且没有绑定的道具。",
                     *kWhoGets = "商品会邮寄给购买时登录的角色。邮件保留30天，请及时领取。",
                     *kTakeDown = "在“我的交易”里点击“下架”。3天内没有售出的商品会自动下架，并通过邮件退回。",
                     *kMerged = "在售商品会下架，并通过邮件退回给出售的角色。",
                     *kPaidAfter = "商品售出后有24小时的审核期，审核结束后货款才能使用。",
                     *kFee = "出售成功后收取售价的10%作为手续费，购买不收手续费。",
                     *kOtherName = "只能提现到实名认证本人的账户，请先联系客服更正账号的实名信息。",
                     *kHowToBuy = "选中商品后点击“购买”，在打开的网页里用钱包余额、支付宝或微信付款。";

constexpr Answer kOlder[] = {
    {"如何购买商品？", kHowToBuy},
    {"如何出售商品？", kHowToSell},
    {"商品售出后货款到账时间？", kPaidAfter},
    {"哪些商品支持宝库出售？", kWhatSells},
    {"商品的收货角色？", kWhoGets},
    {"如何下架商品？", kTakeDown},
    {"合区、关区、删区后宝库在售商品的去向？", kMerged},
    {"交易收费规则？", kFee},
    {"商品售出后如何收款？", "扣除手续费后的货款会进入宝库的钱包余额。"},
    {"什么是钱包余额？", "出售商品所得的钱，可以在宝库购买商品，也可以提现。"},
    {"钱包余额如何提现？", "在宝库网页的钱包里申请，每次至少10元，每笔收取2元手续费，提现到本人的银行卡。"},
    {"账号实名认证的是他人身份信息，无法提现怎么办？", kOtherName},
    {"如何绑定银行卡？", "在宝库网页的钱包里添加本人的银行卡，并按提示验证。"},
    {"支持绑定哪些银行卡？", "支持22家银行的储蓄卡，绑定时可以看到完整的名单。"},
    {"如何修改绑定手机？", "在会员中心修改。#UILINK<STR:网页跳转,WND:执行脚本,PARAM:CBGDealerWnd.OpenVipCenter()>#"},
};
constexpr Answer kNewer[] = {
    {"如何购买商品？", kHowToBuy},
    {"如何出售商品？", "出售前需要先签约收款的支付宝账号。在“我的交易”里放入背包中的道具，填写价格后上架，"
                       "每个账号在每个区最多同时上架15件。"},
    {"如何下架商品？", kTakeDown},
    {"哪些商品支持宝库出售？", kWhatSells},
    {"商品的收货角色？", kWhoGets},
    {"合区、关区、删区后宝库在售商品的去向？", kMerged},
    {"商品售出后货款到账时间？", kPaidAfter},
    {"账号实名认证的是他人身份信息，无法提现怎么办？", kOtherName},
    {"交易收费规则？", kFee},
    {"收益如何提现？", "审核期结束后，货款会自动转入签约的支付宝账号。"},
    {"如何修改绑定手机？", "在会员中心修改。#UILINK<STR:网页跳转,WND:IE打开网页,PARAM:{}>#"},
    {"绑定的支付宝账号可以修改吗？", "可以，在宝库网页里解除签约后重新签约。"},
};

} // namespace

std::string CBGExplanation(bool isNewer)
{
    const std::string page = UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::CBG_H5);
    std::string text = "\r\n";
    int number = 0;
    for (const auto& [question, answer] : isNewer ? std::span<const Answer>(kNewer) : std::span<const Answer>(kOlder)) {
        std::string filled = answer;
        if (const size_t place = filled.find("{}"); place != filled.npos)
            filled.replace(place, 2, page);
        text += fmt::format("#COLORCOLOR_RED#{}.{}#COLOREND#\r\n#COLOR<A:255,R:208,G:177,B:148>#{}#COLOREND#\r\n",
                            ++number, question, filled);
    }
    return text + fmt::format("#COLOR<A:255,R:255,G:139,B:29>#说明更新时间：{}#COLOREND#\r\n",
                              isNewer ? "2024-01-01" : "2023-05-30");
}
