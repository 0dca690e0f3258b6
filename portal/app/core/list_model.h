// Rows for QML's lists. Each field of the model is a role: `model.name` in a delegate.
#pragma once

#include <QAbstractListModel>

#include <vector>

namespace portal {

class RowModel : public QAbstractListModel {
    Q_OBJECT
    Q_PROPERTY(int count READ count NOTIFY countChanged)
public:
    int count() const { return rowCount({}); }

signals:
    void countChanged();
};

template <class Row>
class ListModel : public RowModel {
public:
    const std::vector<Row>& rows() const { return m_rows; }
    const Row& operator[](int index) const { return m_rows.at(size_t(index)); }

    void show(std::vector<Row> rows)
    {
        beginResetModel();
        m_rows = std::move(rows);
        endResetModel();
        emit countChanged();
    }
    void append(const std::vector<Row>& rows) { insert(count(), rows); }
    void insert(int at, const std::vector<Row>& rows)
    {
        if (rows.empty())
            return;
        beginInsertRows({}, at, at + int(rows.size()) - 1);
        m_rows.insert(m_rows.begin() + at, rows.begin(), rows.end());
        endInsertRows();
        emit countChanged();
    }
    void remove(int at, int count = 1)
    {
        if (at < 0 || count < 1 || at + count > this->count())
            return;
        beginRemoveRows({}, at, at + count - 1);
        m_rows.erase(m_rows.begin() + at, m_rows.begin() + at + count);
        endRemoveRows();
        emit countChanged();
    }
    template <class Change>
    void change(int at, Change change)
    {
        change(m_rows.at(size_t(at)));
        emit dataChanged(index(at), index(at));
    }

    int rowCount(const QModelIndex& parent) const override { return parent.isValid() ? 0 : int(m_rows.size()); }
    QVariant data(const QModelIndex& at, int role) const override
    {
        const auto& fields = Row::fields();
        if (!at.isValid() || role < 0 || role >= int(fields.size()))
            return {};
        return fields[size_t(role)].shown(&m_rows[size_t(at.row())]);
    }
    QHash<int, QByteArray> roleNames() const override
    {
        QHash<int, QByteArray> names;
        for (const auto& field : Row::fields())
            names.insert(int(names.size()), field.name);
        return names;
    }

private:
    std::vector<Row> m_rows;
};

} // namespace portal
