#include "portal/app/core/router.h"
#include "portal/launcher/download_page.h"

namespace portal {
namespace {

class AgeTipsLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(double boxWidth MEMBER m_width CONSTANT)
    Q_PROPERTY(double boxHeight MEMBER m_height CONSTANT)
    Q_PROPERTY(QString tips READ tips CONSTANT)
public:
    AgeTipsLogic(double width, double height) : m_width(width), m_height(height) {}
    bool onBack() override { return true; } // only its own button closes it

    QString tips() const
    {
        return "１）本游戏是一款玩法丰富的2D大型角色扮演类网络游戏，适用于年满16周岁以上的用户，建议未成年人在家长监护"
               "下使用"
               "游戏产品。\n\n"
               "２）本游戏讲述勇士们在岑霁大陆寻找上古神器的冒险故事，画面写实，操作简单。游戏内有多种技能、装备、活动"
               "和社交"
               "系统，鼓励玩家合作与竞争。\n\n"
               "３）本游戏中有用户实名认证系统，认证为未成年人的用户将接受以下管理：\n"
               "　　游戏中部分玩法和道具需要付费。未满8周岁的用户不能付费；8周岁以上未满16周岁的未成年人用户，单次充值"
               "金额不得"
               "超过50元人民币，每月充值金额累计不得超过200元人民币；16周岁以上的未成年人用户，单次充值金额不得超过100"
               "元人民"
               "币，每月充值金额累计不得超过400元人民币。\n"
               "　　未实名账号游戏体验时长累计不能超过1小时。未成年人用户每日22点到次日8点不得使用，法定节假日每天不得"
               "使用超过"
               "3小时，其他时间每天不得使用超过1.5小时。\n\n"
               "４）本游戏的战斗需要运用操作技巧，有助于锻炼玩家的空间想象力和手眼协调能力。《岑霁》支持电脑和手机同服"
               "游戏，并"
               "设有玩家间的交易系统。";
    }

private:
    double m_width, m_height;
};

} // namespace

Task<> showAgeTipsDialog(double width, double height)
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = false;
    options.closesByBack = true;
    const auto logic = std::make_shared<AgeTipsLogic>(width, height);
    const QFuture<QVariant> closed = router().show("launcher/AgeTipsDialog.qml", logic, options)->result();
    co_await closed;
}

} // namespace portal

#include "age_tips.moc"
