// The search behind every walk: A* over the cells of a grid. What a step costs and where one may go is the method's:
//
//     struct Method {
//         Tile Size() const;                            // of the grid
//         int32_t GetG(Tile from, int32_t direction) const;  // of one step
//         int32_t GetH(Tile from, Tile to) const;       // how far it may be
//         int32_t GetGOnTurn() const;                   // on top, for a change of direction
//         bool CanMove(Tile from, Tile to) const;
//     };
//
// The order in which equal ways are tried decides which route players walk, so it is fixed: directions from Up
// clockwise, and a heap whose root has a single child. Main thread only.
#pragma once

#include "game/scene/tile.h"

#include <algorithm>
#include <vector>

class AStar {
public:
    // `path` begins with the start. Without a way to the end it leads to the cell nearest to it that was seen, and is
    // empty when that is the start. `maxStep` limits the cells that are looked at; 0 is no limit. A blocked end counts
    // as open with `ignoreEndForbidden`.
    template <class Method>
    bool Search(Tile start, Tile end, std::vector<Tile>& path, const Method& method, int32_t maxStep,
                bool ignoreEndForbidden)
    {
        path.clear();
        if (start == end)
            return true;
        if (!Begin(method.Size()) || !Contains(start))
            return false;
        m_nodes.push_back({start, 0, method.GetH(start, end), kNone, 0});
        m_where[Index(start)] = 0;
        Push(0);
        int32_t goal = kNone;
        while (goal == kNone && !m_open.empty() && (maxStep < 1 || int32_t(m_nodes.size()) <= maxStep)) {
            const int32_t from = Pop();
            for (int32_t direction = 0; direction < 8; ++direction) {
                const Tile tile = m_nodes[size_t(from)].tile + Direction8::GetDirectionOffset(eDirection8(direction));
                const bool isEnd = tile == end;
                if (!Contains(tile) ||
                    (!(ignoreEndForbidden && isEnd) && !method.CanMove(m_nodes[size_t(from)].tile, tile)))
                    continue;
                int32_t cost = m_nodes[size_t(from)].g + method.GetG(m_nodes[size_t(from)].tile, direction);
                if (IsTurn(from, tile))
                    cost += method.GetGOnTurn();
                if (const int32_t known = Find(tile); known == kNone) {
                    const int32_t node = int32_t(m_nodes.size());
                    m_nodes.push_back({tile, cost, method.GetH(tile, end), from, kClosed});
                    m_where[Index(tile)] = uint32_t(node);
                    Push(node);
                    if (isEnd)
                        goal = node;
                } else if (m_nodes[size_t(known)].heap != kClosed && cost < m_nodes[size_t(known)].g) {
                    m_nodes[size_t(known)].g = cost;
                    m_nodes[size_t(known)].parent = from;
                    SiftUp(m_nodes[size_t(known)].heap);
                }
            }
        }
        Collect(goal == kNone ? Nearest() : goal, path);
        return goal != kNone;
    }

private:
    static constexpr int32_t kNone = -1, kClosed = -1;

    struct Node {
        Tile tile;
        int32_t g, h; // from the start; to the end, at a guess
        int32_t parent;
        int32_t heap; // its place among the open ones

        int32_t F() const { return g + h; }
    };

    bool Contains(Tile tile) const
    {
        return uint32_t(tile.x) < uint32_t(m_size.x) && uint32_t(tile.z) < uint32_t(m_size.z);
    }
    size_t Index(Tile tile) const { return size_t(tile.x) + size_t(tile.z) * size_t(m_size.x); }
    // The cells' numbers stay from search to search: one that isn't of this search names another cell's node.
    int32_t Find(Tile tile) const
    {
        const uint32_t node = m_where[Index(tile)];
        return node < m_nodes.size() && m_nodes[node].tile == tile ? int32_t(node) : kNone;
    }
    bool IsTurn(int32_t from, Tile to) const
    {
        const Node& node = m_nodes[size_t(from)];
        return node.parent != kNone && m_nodes[size_t(node.parent)].tile - node.tile != node.tile - to;
    }

    bool Begin(Tile size);
    int32_t Nearest() const;
    void Collect(int32_t node, std::vector<Tile>& path) const;
    void Push(int32_t node);
    int32_t Pop();
    void SiftUp(int32_t place);
    void SiftDown(int32_t place);
    void Put(int32_t place, int32_t node)
    {
        m_open[size_t(place)] = node;
        m_nodes[size_t(node)].heap = place;
    }

    Tile m_size;
    std::vector<Node> m_nodes;     // every cell of this search
    std::vector<uint32_t> m_where; // a cell's node
    std::vector<int32_t> m_open;   // the heap; children of n are 2n and 2n + 1
};
