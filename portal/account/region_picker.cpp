#include "portal/account/region_picker.h"

#include "portal/account/regions.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/router.h"

namespace portal {
namespace {

// 0 for a name that isn't there.
template <class Row>
int indexOf(const std::vector<Row>& rows, const QString& name)
{
    const auto found = std::ranges::find(rows, name, &Row::name);
    return found == rows.end() ? 0 : int(found - rows.begin());
}

QStringList namesOf(const auto& regions)
{
    QStringList names;
    for (const Region& region : regions)
        names += region.name;
    return names;
}

} // namespace

RegionPickerLogic::RegionPickerLogic(const QString& country, const QString& province, const QString& city)
    : m_country(std::max(0, int(countries().indexOf(country)))), m_province(indexOf(provinces(), province)),
      m_city(indexOf(provinces()[size_t(m_province)].cities, city))
{
}

QStringList RegionPickerLogic::provinceNames()
{
    return namesOf(portal::provinces());
}

QStringList RegionPickerLogic::cityNames() const
{
    return namesOf(portal::provinces()[size_t(m_province)].cities);
}

void RegionPickerLogic::turnProvince(int index)
{
    if (index < 0 || index == m_turned.value_or(m_province))
        return;
    constexpr int restMs = 500;
    m_turned = index;
    m_rest.stop();
    m_rest = after(restMs, [this] { settle(); });
}

void RegionPickerLogic::turnCity(int index)
{
    if (!m_turned && index >= 0)
        m_city = index;
}

void RegionPickerLogic::settle()
{
    if (!m_turned)
        return;
    m_province = *std::exchange(m_turned, std::nullopt);
    m_city = 0;
    emit provinceChanged();
}

void RegionPickerLogic::confirm()
{
    settle();
    const Province& province = portal::provinces()[size_t(m_province)];
    result.emplace();
    result->provinceId = province.code;
    result->provinceName = province.name;
    if (size_t(m_city) < province.cities.size()) {
        result->cityId = province.cities[size_t(m_city)].code;
        result->cityName = province.cities[size_t(m_city)].name;
    }
    result->countyId = QString::number(m_country);
    result->countyName = countries()[m_country];
    close();
}

Task<std::optional<RegionResult>> showRegionPicker(QString country, QString province, QString city)
{
    const auto picker = std::make_shared<RegionPickerLogic>(country, province, city);
    ShowOptions options;
    options.kind = PageKind::Sheet;
    const QFuture<QVariant> closed = router().show("account/RegionSheet.qml", picker, options)->result();
    co_await closed;
    co_return picker->result;
}

} // namespace portal
