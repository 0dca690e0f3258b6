// CL: letters, for scripts.
#include "game/script/api/guid_argument.h"
#include "game/stores/mail_data.h"

namespace {

const ClMembers s_mail = {
    Member("OpenMail", [](ScriptGuid mail) { MailDataMgr::Instance().OpenMail(mail); }),
    Member("AttachmentMail",
           [](ScriptGuid mail, int attachment) { MailDataMgr::TakeAttachment(mail, uint8_t(attachment)); }),
    Member("DeleteMail", [](ScriptGuid mail) { MailDataMgr::Instance().DeleteMail(mail); }),
};

} // namespace
