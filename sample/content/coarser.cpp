#include "sample/content/coarser.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <map>
#include <queue>
#include <set>

namespace sample {
namespace {

using glm::vec3;

// A corner's place, its colour and the way it looks are one point in a space of nine dimensions: what may move there by
// a millimetre may change its colour as little.
constexpr size_t kDimensions = 9;
using Values = std::array<double, kDimensions>;
constexpr double kColourWeight = 0.08, kNormalWeight = 0.02; // metres

double Dot(const Values& a, const Values& b)
{
    double sum = 0;
    for (size_t i = 0; i < kDimensions; ++i)
        sum += a[i] * b[i];
    return sum;
}
// a + b * factor
Values Sum(const Values& a, const Values& b, double factor)
{
    Values sum;
    for (size_t i = 0; i < kDimensions; ++i)
        sum[i] = a[i] + b[i] * factor;
    return sum;
}

// Squares of the distances to some triangles' planes, weighted by their areas.
struct Planes {
    std::array<double, kDimensions*(kDimensions + 1) / 2> squares{};
    Values line{};
    double rest = 0, area = 0;

    void Add(const Values& a, const Values& b, const Values& c, double weight)
    {
        const auto along = [](const Values& way) {
            return Sum({}, way, 1 / std::max(std::sqrt(Dot(way, way)), 1e-12));
        };
        const Values first = along(Sum(b, a, -1)), toThird = Sum(c, a, -1),
                     second = along(Sum(toThird, first, -Dot(toThird, first)));
        const double onFirst = Dot(a, first), onSecond = Dot(a, second);
        for (size_t i = 0, at = 0; i < kDimensions; ++i) {
            for (size_t k = 0; k <= i; ++k, ++at)
                squares[at] += weight * ((i == k) - first[i] * first[k] - second[i] * second[k]) * (i == k ? 1 : 2);
            line[i] += weight * (onFirst * first[i] + onSecond * second[i] - a[i]) * 2;
        }
        rest += weight * (Dot(a, a) - onFirst * onFirst - onSecond * onSecond);
        area += weight;
    }
    void Add(const Planes& other)
    {
        for (size_t i = 0; i < squares.size(); ++i)
            squares[i] += other.squares[i];
        line = Sum(line, other.line, 1);
        rest += other.rest;
        area += other.area;
    }
    double SumAt(const Values& point) const
    {
        double sum = rest + Dot(line, point);
        for (size_t i = 0, at = 0; i < kDimensions; ++i)
            for (size_t k = 0; k <= i; ++k, ++at)
                sum += squares[at] * point[i] * point[k];
        return std::max(sum, 0.0);
    }
};

// Corners that lie on one another move together, so that nothing opens where colours or edges meet.
class Shape {
public:
    Shape(const Solid& solid, bool keepsLook) : m_planes(solid.vertices.size())
    {
        const auto before = [](const vec3& a, const vec3& b) {
            return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
        };
        std::map<vec3, uint32_t, decltype(before)> known(before);
        std::vector<uint32_t> pointOf;
        for (const engine::ModelVertex& vertex : solid.vertices) {
            const auto [point, isNew] = known.try_emplace(vertex.position, uint32_t(m_points.size()));
            if (isNew)
                m_points.push_back({vertex.position});
            m_points[point->second].corners.push_back(uint32_t(pointOf.size()));
            pointOf.push_back(point->second);
            const vec3 colour = Solid::ColourOf(vertex) * float(keepsLook ? kColourWeight : 0),
                       normal = vertex.normal * float(keepsLook ? kNormalWeight : 0);
            m_values.push_back({vertex.position.x, vertex.position.y, vertex.position.z, colour.r, colour.g, colour.b,
                                normal.x, normal.y, normal.z});
        }
        for (size_t i = 0; i + 2 < solid.indices.size(); i += 3) {
            Triangle triangle;
            std::copy_n(solid.indices.begin() + ptrdiff_t(i), 3, triangle.corners.begin());
            std::ranges::transform(triangle.corners, triangle.points.begin(), [&](uint32_t at) { return pointOf[at]; });
            const float area = glm::length(Across(triangle));
            if (triangle.IsFlat() || area == 0)
                continue;
            const auto& [a, b, c] = triangle.corners;
            for (size_t k = 0; k < 3; ++k) {
                m_planes[triangle.corners[k]].Add(m_values[a], m_values[b], m_values[c], double(area));
                m_points[triangle.points[k]].triangles.push_back(uint32_t(m_triangles.size()));
            }
            m_triangles.push_back(triangle);
        }
    }

    void Shrink(double size)
    {
        for (uint32_t point = 0; point < m_points.size(); ++point)
            Look(point);
        while (!m_wishes.empty() && m_wishes.top().square <= size * size) {
            const Wish next = m_wishes.top();
            m_wishes.pop();
            if (m_points[next.from].isGone || m_points[next.from].changes != next.changes)
                continue;
            if (m_points[next.to].isGone)
                Look(next.from);
            else
                Join(next.from, next.to);
        }
    }

    std::vector<uint32_t> Indices() const
    {
        std::vector<uint32_t> indices;
        for (const Triangle& triangle : m_triangles)
            if (!triangle.IsFlat())
                indices.insert(indices.end(), triangle.corners.begin(), triangle.corners.end());
        return indices;
    }

private:
    struct Point {
        vec3 at;
        std::vector<uint32_t> corners = {}, triangles = {};
        uint32_t changes = 0;
        bool isGone = false;
    };
    struct Triangle {
        std::array<uint32_t, 3> corners, points;
        bool IsFlat() const { return points[0] == points[1] || points[1] == points[2] || points[2] == points[0]; }
    };
    struct Wish { // to lie on a neighbour
        double square;
        uint32_t from, to, changes;
        bool operator<(const Wish& other) const { return square > other.square; } // the cheapest on top
    };

    vec3 Across(const Triangle& triangle) const
    {
        const vec3& a = m_points[triangle.points[0]].at;
        return glm::cross(m_points[triangle.points[1]].at - a, m_points[triangle.points[2]].at - a);
    }
    // Of those that lie there the one that looks most like it.
    uint32_t LikeAt(const Point& point, uint32_t corner) const
    {
        return *std::ranges::min_element(point.corners, {}, [&](uint32_t other) {
            Values apart = Sum(m_values[corner], m_values[other], -1);
            std::fill_n(apart.begin(), 3, 0); // wherever it is
            return Dot(apart, apart);
        });
    }

    void Look(uint32_t from)
    {
        const Point& point = m_points[from];
        Wish best{1e9, from, from, point.changes};
        std::set<uint32_t> seen{from};
        for (const uint32_t index : point.triangles)
            for (const uint32_t to : m_triangles[index].points) {
                if (m_triangles[index].IsFlat() || !seen.insert(to).second || !MayJoin(from, to))
                    continue;
                double sum = 0, area = 0;
                for (const uint32_t corner : point.corners) {
                    sum += m_planes[corner].SumAt(m_values[LikeAt(m_points[to], corner)]);
                    area += m_planes[corner].area;
                }
                if (const double square = area > 0 ? sum / area : 0; square < best.square)
                    best = {square, from, to, point.changes};
            }
        if (best.to != from)
            m_wishes.push(best);
    }
    // Nothing is turned inside out.
    bool MayJoin(uint32_t from, uint32_t to) const
    {
        return std::ranges::none_of(m_points[from].triangles, [&](uint32_t index) {
            Triangle triangle = m_triangles[index];
            if (triangle.IsFlat())
                return false;
            const vec3 before = Across(triangle);
            std::ranges::replace(triangle.points, from, to);
            const vec3 after = Across(triangle);
            return !triangle.IsFlat() && glm::dot(before, after) < 0.3f * glm::length(before) * glm::length(after);
        });
    }
    void Join(uint32_t from, uint32_t to)
    {
        Point &point = m_points[from], &other = m_points[to];
        std::map<uint32_t, uint32_t> becomes;
        for (const uint32_t corner : point.corners) {
            becomes[corner] = LikeAt(other, corner);
            m_planes[becomes[corner]].Add(m_planes[corner]);
        }
        std::set<uint32_t> around;
        for (const uint32_t index : point.triangles) {
            Triangle& triangle = m_triangles[index];
            if (triangle.IsFlat())
                continue;
            for (size_t k = 0; k < 3; ++k)
                if (triangle.points[k] == from) {
                    triangle.points[k] = to;
                    triangle.corners[k] = becomes.at(triangle.corners[k]);
                }
            if (!triangle.IsFlat())
                other.triangles.push_back(index);
            around.insert(triangle.points.begin(), triangle.points.end());
        }
        point.isGone = true;
        std::erase_if(other.triangles, [this](uint32_t index) { return m_triangles[index].IsFlat(); });
        for (const uint32_t near : around) {
            ++m_points[near].changes;
            Look(near);
        }
    }

    std::vector<Values> m_values; // of each corner
    std::vector<Planes> m_planes;
    std::vector<Point> m_points;
    std::vector<Triangle> m_triangles;
    std::priority_queue<Wish> m_wishes;
};

} // namespace

std::vector<uint32_t> Coarser(const Solid& solid, float size, bool keepsLook)
{
    Shape shape(solid, keepsLook);
    shape.Shrink(size);
    return shape.Indices();
}

} // namespace sample
