// The smaller pages around cloud devices: supported versions, alerts, the newcomer's card, and two texts.
#pragma once

#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/hall.h"
#include "portal/app/core/list_logic.h"

namespace portal {

class CloudVersionsLogic : public ListLogic<GameVersionItem> {
    Q_OBJECT
public:
    Q_INVOKABLE void type(const QString& text);
    Q_INVOKABLE void search();
    Q_INVOKABLE static QString joined(const QVariantList& labels);

protected:
    Task<List<GameVersionItem>> loadPage(int page) override;

private:
    QString m_text;
    Timer m_pause; // until the user has typed
};

// Alerts go to the messenger once the account is bound to it, and the publisher followed there.
class WechatAlertLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool bound READ bound NOTIFY changed)
    Q_PROPERTY(bool followed READ followed NOTIFY changed)
public:
    void onInit() override;
    void onReady() override;
    void onClose() override;

    bool bound() const { return m_state && m_state->bindStatus == Num(1); }
    bool followed() const { return m_state && m_state->subscribe == Num(1); }

    Q_INVOKABLE void bind();
    Q_INVOKABLE void follow();

signals:
    void changed();

private:
    Task<> load();
    Task<> askToBind();
    Task<> finishBinding(QVariantMap answer);
    Task<> goAndFollow();

    bool isKnown();

    std::optional<WechatAlertStatus> m_state; // none until the backend has told it
    std::function<bool()> m_isAsker;          // for whom the messenger's answer is awaited
    bool m_isAway = false;                    // the user was sent to the messenger
};

class NewcomerCardLogic : public PageLogic {
    Q_OBJECT
public:
    Q_INVOKABLE void receive();

private:
    Task<> claim();
};

MODEL(ColoredText, (Text, text), (Text, textColor))
MODEL(FaqNode3, (Text, question), (List<ColoredText>, answer))
MODEL(FaqNode2, (Text, question), (List<ColoredText>, answer), (List<FaqNode3>, children))
MODEL(FaqNode, (Text, question), (List<ColoredText>, answer), (List<FaqNode2>, children))
MODEL(CloudCourse, (List<FaqNode>, courseList))
MODEL(RichTextSection, (Text, text), (List<ColoredText>, contents))
MODEL(RichTextBlock, (List<RichTextSection>, contents))
MODEL(RichTextRun, (List<RichTextBlock>, contents))

// A text that the publisher keeps on its own server: the rules of upgrading, or the course.
class CloudTextLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantList cards READ cards NOTIFY changed)
public:
    void onReady() override;
    QVariantList cards() const { return m_cards; }
    // Coloured pieces as one text; a question may go before them.
    Q_INVOKABLE static QString paragraph(const QVariantList& pieces, const QString& question = {});

signals:
    void changed();

protected:
    virtual QString address() const = 0;
    virtual QVariantList read(const QByteArray& text) const = 0;

private:
    Task<> load();
    QVariantList m_cards;
};

class UpgradeRuleLogic : public CloudTextLogic {
    QString address() const override;
    QVariantList read(const QByteArray& text) const override;
};

class CourseLogic : public CloudTextLogic {
    QString address() const override;
    QVariantList read(const QByteArray& text) const override;
};

} // namespace portal
