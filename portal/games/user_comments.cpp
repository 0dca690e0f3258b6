/*
 * Hands both comment lists to the page as it starts.
 */
#include "portal/games/user_comments.h"

namespace portal {

void UserCommentsLogic::onInit()
{
    adopt(m_written);
    adopt(m_liked);
}

} // namespace portal
