#include "game/scene/a_star.h"

bool AStar::Begin(Tile size)
{
    if (size.x <= 0 || size.z <= 0)
        return false;
    m_size = size;
    m_nodes.clear();
    m_open.clear();
    if (const size_t cells = size_t(size.x) * size_t(size.z); m_where.size() < cells)
        m_where.resize(cells);
    return true;
}

// Of equally near ones the leftmost, then the lowest.
int32_t AStar::Nearest() const
{
    const auto rank = [](const Node& node) { return std::tuple(node.h, node.tile.x, node.tile.z); };
    return int32_t(std::ranges::min_element(m_nodes, {}, rank) - m_nodes.begin());
}

void AStar::Collect(int32_t node, std::vector<Tile>& path) const
{
    if (node == 0)
        return;
    for (; node != kNone; node = m_nodes[size_t(node)].parent)
        path.push_back(m_nodes[size_t(node)].tile);
    std::ranges::reverse(path);
}

void AStar::Push(int32_t node)
{
    m_open.push_back(node);
    SiftUp(int32_t(m_open.size()) - 1);
}

int32_t AStar::Pop()
{
    const int32_t best = m_open.front();
    m_nodes[size_t(best)].heap = kClosed;
    const int32_t last = m_open.back();
    m_open.pop_back();
    if (!m_open.empty()) {
        Put(0, last);
        SiftDown(0);
    }
    return best;
}

void AStar::SiftUp(int32_t place)
{
    const int32_t node = m_open[size_t(place)], f = m_nodes[size_t(node)].F();
    for (; place > 0 && f < m_nodes[size_t(m_open[size_t(place / 2)])].F(); place /= 2)
        Put(place, m_open[size_t(place / 2)]);
    Put(place, node);
}

void AStar::SiftDown(int32_t place)
{
    const int32_t node = m_open[size_t(place)], f = m_nodes[size_t(node)].F(), count = int32_t(m_open.size());
    const auto fOf = [&](int32_t at) { return m_nodes[size_t(m_open[size_t(at)])].F(); };
    for (int32_t child = 2 * place; child < count; child = 2 * place) {
        if (child + 1 < count && fOf(child + 1) < fOf(child))
            ++child;
        if (f <= fOf(child))
            break;
        Put(place, m_open[size_t(child)]);
        place = child;
    }
    Put(place, node);
}
