#include "game/session/start_setting.h"

#include "game/util/files/path_utility.h"

#include <pugixml.hpp>

#include <sstream>

std::string GameStartSettingDataPool::HandleText(std::string text) const
{
    pugi::xml_document document;
    if (!document.load_buffer(text.data(), text.size()))
        return text; // the reader says what is wrong
    for (const pugi::xpath_node& found : document.select_nodes("root/class/group")) {
        pugi::xml_node group = found.node();
        for (const pugi::xml_node row : group.children("data"))
            if (const char* name = row.attribute("name").value(); RowType().Find(name) && !group.attribute(name))
                group.append_attribute(name) = row.attribute("value").value();
    }
    std::ostringstream changed;
    document.save(changed, "", pugi::format_raw);
    return std::move(changed).str();
}

const GameStartSetting& GameStartSettingDataPool::GetGameStartSetting()
{
    if (Count() == 0 &&
        (!TryReadXml(PathUtility::GetResource3DPath("Setting/GameStartSetting.xml"), FromXmlType::FromXml, true) ||
         Count() == 0))
        Add(GameStartSetting());
    return *Get(0);
}
