// Reading and changing containers without looking first whether it can be done.
#pragma once

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

class SafeOPUtility {
public:
    template <class List, class T>
    static T SafeGetArray(const List& array, int index, T otherwise)
    {
        return index >= 0 && size_t(index) < array.size() ? T(array[size_t(index)]) : otherwise;
    }
    // False outside the array.
    template <class List, class T>
    static bool SafeSetArray(List& array, int index, T value)
    {
        if (index < 0 || size_t(index) >= array.size())
            return false;
        array[size_t(index)] = std::move(value);
        return true;
    }
    template <class Map, class Key>
    static typename Map::mapped_type SafeGetValueDictionary(const Map& map, const Key& key,
                                                            typename Map::mapped_type otherwise)
    {
        auto found = map.find(key);
        return found == map.end() ? otherwise : found->second;
    }
    // Makes the value when it is missing.
    template <class Map, class Key>
    static typename Map::mapped_type& SafeGetValueDictionary(Map& map, const Key& key)
    {
        return map[key];
    }
    template <class Map, class Key, class T>
    static bool SafeAddDictionary(Map& map, const Key& key, T value)
    {
        map.insert_or_assign(key, std::move(value));
        return true;
    }
    // False when an equal entry is there. An entry is a pair or any other value with equality.
    template <class Entry>
    static bool SafeAddList(std::vector<Entry>& list, const Entry& entry)
    {
        if (std::find(list.begin(), list.end(), entry) != list.end())
            return false;
        list.push_back(entry);
        return true;
    }
};

class ArrayEx {
public:
    template <class T>
    static bool Contains(std::span<const T> array, const T& value)
    {
        return std::find(array.begin(), array.end(), value) != array.end();
    }
    template <class T>
    static std::vector<T> Concat(const std::vector<T>& first, const std::vector<T>& second)
    {
        std::vector<T> all = first;
        all.insert(all.end(), second.begin(), second.end());
        return all;
    }
    // Pieces of these lengths, as far as the array reaches. What the lengths leave over is dropped.
    template <class T>
    static std::vector<std::vector<T>> SplitByLength(const std::vector<T>& array, std::span<const int> lengths)
    {
        std::vector<std::vector<T>> pieces;
        auto at = array.begin();
        for (int length : lengths) {
            auto end = at + std::clamp<std::ptrdiff_t>(length, 0, array.end() - at);
            pieces.emplace_back(at, end);
            at = end;
            if (at == array.end())
                break;
        }
        return pieces;
    }
    // Takes the first elements out of the array.
    template <class T>
    static std::vector<T> CutHeadByLength(std::vector<T>& array, size_t length)
    {
        auto end = array.begin() + std::ptrdiff_t(std::min(length, array.size()));
        std::vector<T> head(std::make_move_iterator(array.begin()), std::make_move_iterator(end));
        array.erase(array.begin(), end);
        return head;
    }
};
