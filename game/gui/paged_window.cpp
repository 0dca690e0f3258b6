#include "game/gui/paged_window.h"

#include "game/gui/gui_form_manager.h"

namespace {

PagedWindow* Find(std::string_view className)
{
    return dynamic_cast<PagedWindow*>(GUIFormManager::Instance().GetByName(className));
}

} // namespace

void PagedWindow::Show(std::string_view className, int page)
{
    GUIFormManager::Instance().ShowByName(className);
    if (PagedWindow* const window = Find(className))
        window->SelectPage(page);
}

void PagedWindow::Toggle(std::string_view className, int page)
{
    const auto* const window = dynamic_cast<PagedWindow*>(GUIFormManager::Instance().GetToClose(className));
    if (window && window->GetActivePageIdx() == page)
        GUIFormManager::Instance().CloseByName(className);
    else
        Show(className, page);
}
