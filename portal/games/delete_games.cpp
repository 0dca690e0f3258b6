#include "portal/games/delete_games.h"

#include "portal/app/core/toast.h"
#include "portal/app/views/dialogs.h"

namespace portal {

Task<bool> deleteGames(const Endpoint<Anything>& deletion, List<Num> ids, QString question, std::optional<Num> code)
{
    const QString words = question.arg(ids.size());
    const bool agreed = co_await confirmDelete(words);
    if (!agreed)
        co_return false;
    const auto reply = co_await api(deletion, ids);
    const bool isDone = !reply.error && reply.code == code.value_or(reply.code);
    showToast(isDone ? "删除成功" : "删除失败");
    co_return isDone;
}

} // namespace portal
