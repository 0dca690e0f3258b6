// The player's letters, as far as the central server has told of them: who wrote when, what is unread, and what still
// waits to be taken out. What a letter says is known only to the window that shows it.
//
// Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/observer.h"
#include "game/base/ordered_map.h"
#include "game/base/owner.h"
#include "game/protocol/chat_messages.h"

#include <cstdint>

using Mails = OrderedMap<uint64_t, protocol::MAIL_HEADER_INFO>; // the newest comes last

// Whoever shows letters.
class MailView : public Observer<MailView> {
public:
    virtual ~MailView() = default;
    virtual void UpdateUI(const Mails& /*mails*/) {} // of the kind that changed
    virtual void AttachmentTaken(uint64_t /*mail*/) {}
    virtual void MailCame() {} // the server has more than is known
};

class MailDataMgr : public OwnedStore<MailDataMgr, Owner::Role> {
public:
    MailDataMgr();

    static constexpr uint32_t MAIL_STATUS_UNREAD = 1;
    // What waits to be taken: 1 gold, 2 ingots, 3 to 7 things, 8 points.
    static constexpr uint32_t MAIL_STATUS_ATTACH(uint32_t attachment) { return 1u << attachment % 32; }

    const Mails& GetSysMails() const { return m_mapSysMails; }
    const protocol::MAIL_HEADER_INFO* GetMailHeader(uint64_t id) const;
    // A letter that is thrown away stays until the server says that it is gone.
    bool DisableDeleteNonEmptyMail() const { return m_DisableDeleteNonEmptyMail; }

    // ---- Requests

    void RefreshMails(uint8_t type) const; // newer ones than those that are known; 0 is the system's
    void OpenMail(uint64_t id);
    void DeleteMail(uint64_t id);
    static void TakeAttachment(uint64_t id, uint8_t attachment);

    // ---- What the server says

    void ReceiveMails(const std::vector<protocol::MAIL_HEADER_INFO>& mails);
    void DelMail(uint64_t id);
    void DelAttach(uint64_t id, uint8_t attachment);

    // Set by the window's room.
    static inline Door<void(uint64_t id, const protocol::MAIL_BODY_INFO_64& mail)> Show{"the window of a letter"};

private:
    protocol::MAIL_HEADER_INFO* Find(uint64_t id);
    void MarkRead(uint64_t id);

    Mails m_mapSysMails, m_mapUserMails;
    bool m_DisableDeleteNonEmptyMail;
};
