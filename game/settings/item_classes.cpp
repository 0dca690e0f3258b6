#include "game/settings/item_classes.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/data/item_tables.h"
#include "game/settings/setting_templates.h"

#include <algorithm>

constinit GameItemConfigData2Pool GameItemConfigData2Pool::s_Instance;

namespace {

// The three switches that classes, items and their rows in files have alike.
template <class To, class From>
void CopySwitches(To& to, const From& from)
{
    to.m_ShowName = from.m_ShowName;
    to.m_ManualPickup = from.m_ManualPickup;
    to.m_AutoPickup = from.m_AutoPickup;
}

template <class To, class Row>
void ReadSwitches(To& to, const Row& row)
{
    to.m_ShowName = row.show_name;
    to.m_ManualPickup = row.manual_pickup;
    to.m_AutoPickup = row.auto_pickup;
}

template <class Rule>
bool Allows(const Rule& rule, EPickupConfig attribute)
{
    return attribute == E_SHOW_NAME       ? rule.m_ShowName
           : attribute == E_MANUAL_PICKUP ? rule.m_ManualPickup
                                          : rule.m_AutoPickup;
}

const ItemDB* ItemOf(uint32_t id)
{
    return uint16_t(id) == 0 ? nullptr : ItemDBMgr::Instance().Get(uint16_t(id));
}

std::string Joined(const std::vector<std::string>& names)
{
    return fmt::format("{}", fmt::join(names, "|"));
}

} // namespace

const RecordType& ItemClassesFile::Class::Layout()
{
    using Self = Class;
    static const RecordType type = RecordType::Of<Self>("Class", {{"name", &Self::name},
                                                                  {"show_name", &Self::show_name},
                                                                  {"manual_pickup", &Self::manual_pickup},
                                                                  {"auto_pickup", &Self::auto_pickup}});
    return type;
}

const RecordType& ItemClassesFile::Item::Layout()
{
    using Self = Item;
    static const RecordType type = RecordType::Of<Self>("Item", {{"name", &Self::name},
                                                                 {"id", &Self::id},
                                                                 {"show_name", &Self::show_name},
                                                                 {"manual_pickup", &Self::manual_pickup},
                                                                 {"auto_pickup", &Self::auto_pickup},
                                                                 {"classify", &Self::classify}});
    return type;
}

const RecordType& ItemClassesFile::Layout()
{
    using Self = ItemClassesFile;
    static const RecordType type =
        RecordType::Of<Self>("ItemClassesFile", {{"classify", &Self::classify}, {"item", &Self::item}});
    return type;
}

std::string ItemPickupConfig::GetString() const
{
    return fmt::format("{},{},{:d},{:d},{:d}", m_TemplateId, m_Name, m_ShowName, m_ManualPickup, m_AutoPickup);
}

std::string ClassificationConfig::GetString() const
{
    return fmt::format("{},{:d},{:d},{:d}", m_Name, m_ShowName, m_ManualPickup, m_AutoPickup);
}

// ---- The rules

GameItemSettingData2 GameItemSettingData2::FromFile(const ItemClassesFile& file)
{
    GameItemSettingData2 rules;
    for (const ItemClassesFile::Class& row : file.classify)
        rules.SetClassificationInfo(row.name, row.show_name, row.manual_pickup, row.auto_pickup);
    for (const ItemClassesFile::Item& row : file.item) {
        const ItemDB* item = ItemOf(row.id);
        if (!item)
            continue;
        std::vector<std::string> classes;
        for (const std::string_view name : common::Split(common::Trimmed(row.classify), '|')) {
            if (name.empty())
                continue;
            classes.emplace_back(name);
            rules.GetClassification(name).m_ItemList.push_back(row.id);
            rules.InsertIfNotContains(name);
        }
        ItemPickupConfig& rule = rules.GetItemPickup(row.id);
        rule.m_Name = item->Name;
        ReadSwitches(rule, row);
        rule.m_ClassifyList = std::move(classes);
    }
    return rules;
}

ItemClassesFile GameItemSettingData2::ToFile() const
{
    ItemClassesFile file;
    for (const ClassificationConfig* one : GetClassificationInfo())
        file.classify.push_back({one->m_Name, one->m_ShowName, one->m_ManualPickup, one->m_AutoPickup});
    for (const auto& [id, rule] : m_Items)
        file.item.push_back({rule.m_Name, rule.m_TemplateId, rule.m_ShowName, rule.m_ManualPickup, rule.m_AutoPickup,
                             Joined(rule.m_ClassifyList)});
    return file;
}

ClassificationConfig& GameItemSettingData2::GetClassification(std::string_view name)
{
    if (!m_Classification.Find(name)) {
        ClassificationConfig made;
        made.m_Name = name;
        m_Classification.Put(std::string(name), std::move(made));
    }
    return *m_Classification.Find(name);
}

ItemPickupConfig& GameItemSettingData2::GetItemPickup(uint16_t id)
{
    if (!m_Items.Find(id)) {
        ItemPickupConfig made;
        made.m_TemplateId = id;
        m_Items.Put(id, std::move(made));
    }
    return *m_Items.Find(id);
}

void GameItemSettingData2::InsertIfNotContains(std::string_view name)
{
    if (std::ranges::find(m_ClassificationIdxList, name) == m_ClassificationIdxList.end())
        m_ClassificationIdxList.emplace_back(name);
}

void GameItemSettingData2::SetClassificationInfo(std::string_view name, bool showName, bool manualPickup,
                                                 bool autoPickup)
{
    if (name.empty())
        return;
    ClassificationConfig& config = GetClassification(name);
    config.m_ShowName = showName;
    config.m_ManualPickup = manualPickup;
    config.m_AutoPickup = autoPickup;
    InsertIfNotContains(name);
}

void GameItemSettingData2::SetItemInfo(uint32_t templateId, bool showName, bool manualPickup, bool autoPickup)
{
    const ItemDB* item = ItemOf(templateId);
    if (!item)
        return;
    ItemPickupConfig& config = GetItemPickup(uint16_t(templateId));
    config.m_Name = item->Name;
    config.m_ShowName = showName;
    config.m_ManualPickup = manualPickup;
    config.m_AutoPickup = autoPickup;
}

void GameItemSettingData2::SetClassificationItems(std::string_view name, const std::vector<uint32_t>& templateIds)
{
    if (name.empty() || ItemDBMgr::Instance().Count() == 0)
        return;
    InsertIfNotContains(name);
    ClassificationConfig& config = GetClassification(name);
    for (const uint16_t id : config.m_ItemList)
        std::erase(GetItemPickup(id).m_ClassifyList, name);
    config.m_ItemList.clear();
    for (const uint32_t id : templateIds)
        if (const ItemDB* item = ItemOf(id)) {
            config.m_ItemList.push_back(uint16_t(id));
            ItemPickupConfig& rule = GetItemPickup(uint16_t(id));
            rule.m_Name = item->Name;
            rule.m_ClassifyList.emplace_back(name);
        }
}

std::vector<const ClassificationConfig*> GameItemSettingData2::GetClassificationInfo() const
{
    std::vector<const ClassificationConfig*> all;
    for (const std::string& name : m_ClassificationIdxList)
        if (const ClassificationConfig* config = GetClassificationConfig(name))
            all.push_back(config);
    return all;
}

const ClassificationConfig* GameItemSettingData2::GetClassificationConfig(std::string_view name) const
{
    return m_Classification.Find(name);
}

const ItemPickupConfig* GameItemSettingData2::GetItemConfig(uint32_t templateId) const
{
    return m_Items.Find(uint16_t(templateId));
}

bool GameItemSettingData2::GetItemAttribute(uint32_t templateId, EPickupConfig attribute) const
{
    if (uint16_t(templateId) == 0)
        return false;
    const ItemPickupConfig* rule = GetItemConfig(templateId);
    if (!rule)
        return true;
    return Allows(*rule, attribute) && std::ranges::any_of(rule->m_ClassifyList, [&](const std::string& name) {
               const ClassificationConfig* config = GetClassificationConfig(name);
               return config && Allows(*config, attribute);
           });
}

void GameItemSettingData2::MergeInto(const GameItemSettingData2& templates)
{
    GameItemSettingData2 merged = templates;
    for (const auto& [name, config] : m_Classification)
        if (ClassificationConfig* same = merged.m_Classification.Find(name))
            CopySwitches(*same, config);
    for (const auto& [id, rule] : m_Items)
        if (ItemPickupConfig* same = merged.m_Items.Find(id))
            CopySwitches(*same, rule);
    *this = std::move(merged);
}

// ---- The role's copy

template <>
std::string SettingsGroup<GameItemSettingData2>::Text() const
{
    SettingPool<ItemClassesFile> file(m_Name, m_DesName, PathType::Config, "root");
    file.Add(m_Loaded->ToFile());
    return file.XmlText();
}

GameItemSettingData2* GameItemConfigData2Pool::Load()
{
    if (!ChooseRole())
        return nullptr;
    const GameItemSettingData2 templates = GameItemSettingData2::FromFile(GameItemSettingData2Pool::Instance().First());
    SettingPool<ItemClassesFile> file(m_Name, m_DesName, PathType::Config, "root");
    GameItemSettingData2 rules;
    if (file.ReadOwnFile(Path()))
        rules = GameItemSettingData2::FromFile(*file.Get(0));
    rules.MergeInto(templates);
    GameItemSettingData2* kept = KeepWithCloud(std::move(rules));
    Save();
    return kept;
}

std::string GameItemConfigData2Pool::ToBytes() const
{
    BinaryWriter writer;
    const auto writeSwitches = [&](const auto& row) {
        for (const bool isOn : {row.show_name, row.manual_pickup, row.auto_pickup})
            writer.Write(uint8_t(isOn));
    };
    writer.Write(int32_t(m_Loaded ? 1 : 0));
    if (!m_Loaded)
        return writer.bytes;
    const ItemClassesFile file = m_Loaded->ToFile();
    writer.Write(int32_t(file.classify.size()));
    for (const ItemClassesFile::Class& row : file.classify) {
        writer.Text(row.name);
        writeSwitches(row);
    }
    writer.Write(int32_t(file.item.size()));
    for (const ItemClassesFile::Item& row : file.item) {
        writer.Write(row.id);
        writer.Text(row.classify);
        writeSwitches(row);
    }
    return writer.bytes;
}

bool GameItemConfigData2Pool::FromBytes(std::string_view bytes)
{
    BinaryReader reader(bytes);
    const auto readSwitches = [&](auto& row) {
        for (bool* isOn : {&row.show_name, &row.manual_pickup, &row.auto_pickup})
            *isOn = reader.Read<uint8_t>() != 0;
    };
    ItemClassesFile file;
    if (reader.Read<int32_t>() < 1)
        return false;
    file.classify.resize(reader.Count(4));
    for (ItemClassesFile::Class& row : file.classify) {
        row.name = reader.Text();
        readSwitches(row);
    }
    file.item.resize(reader.Count(6));
    for (ItemClassesFile::Item& row : file.item) {
        row.id = reader.Read<uint16_t>();
        row.classify = reader.Text();
        readSwitches(row);
    }
    if (reader.Failed()) {
        CDebug::LogError("The choices of things to pick up end too early: nothing of them is taken");
        return false;
    }
    GameItemSettingData2 rules = GameItemSettingData2::FromFile(file);
    rules.MergeInto(GameItemSettingData2::FromFile(GameItemSettingData2Pool::Instance().First()));
    Keep(std::move(rules));
    return true;
}
