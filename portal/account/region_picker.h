// Asks for the country and, within it, for province and city.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/page_logic.h"

#include <QStringList>

namespace portal {

MODEL(RegionResult, (IfSet<Text>, provinceName), (IfSet<Text>, provinceId), (IfSet<Text>, cityName),
      (IfSet<Text>, cityId), (IfSet<Text>, countyId), (IfSet<Text>, countyName))

class RegionPickerLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QStringList countries READ countries CONSTANT)
    Q_PROPERTY(QStringList provinces READ provinceNames CONSTANT)
    Q_PROPERTY(QStringList cities READ cityNames NOTIFY provinceChanged)
    Q_PROPERTY(int country MEMBER m_country NOTIFY countryChanged)
    Q_PROPERTY(int province READ province NOTIFY provinceChanged)
    Q_PROPERTY(int city READ city NOTIFY provinceChanged)
public:
    // Begins at the names of a profile, as far as they are known.
    RegionPickerLogic(const QString& country, const QString& province, const QString& city);

    static QStringList countries() { return {"中国大陆", "海外"}; }
    static QStringList provinceNames();
    QStringList cityNames() const;
    int province() const { return m_province; }
    int city() const { return m_city; }

    // A wheel turned. It counts after half a second of rest, or at once when the user confirms.
    Q_INVOKABLE void turnProvince(int index);
    Q_INVOKABLE void turnCity(int index);
    Q_INVOKABLE void confirm();

    // What was confirmed; nothing before.
    std::optional<RegionResult> result;

signals:
    void countryChanged();
    void provinceChanged();

private:
    void settle();

    int m_country = 0;
    int m_province = 0, m_city = 0;
    std::optional<int> m_turned; // where the province's wheel stands
    Timer m_rest;
};

// Nothing when the sheet was closed.
Task<std::optional<RegionResult>> showRegionPicker(QString country, QString province, QString city);

} // namespace portal
