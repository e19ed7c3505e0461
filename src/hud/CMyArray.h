#pragma once
#include <algorithm>
#include <cstdint>
#include <type_traits>
#include <vector>

#include "base/Life.h"

namespace Orvane {

// A growing array whose slots may be empty (null). Scripts read it, too.
template <class T> class CMyArray : public Living {
public:
    void Clear() {
        m_pData.clear();
        m_nLeng = mFirstNull = 0;
    }
    bool reserve(int32_t count) {
        if (count > capacity()) m_pData.resize(size_t(count));
        return true;
    }
    int32_t size() const { return m_nLeng; }
    bool IsValid(int32_t i) const { return i >= 0 && i < m_nLeng; }

    // Throws if the index is outside the allocated memory.
    const T& Get(int32_t i) const { return m_pData.at(size_t(i)); }
    void Set(int32_t i, T value) {
        m_pData.at(size_t(i)) = std::move(value);
        mFirstNull = std::min(mFirstNull, i);
    }
    const T& operator[](int32_t i) const { return m_pData[size_t(i)]; }

    void push_back(T value) {
        if (m_nLeng == capacity()) reserve(m_nLeng ? m_nLeng * 2 : 16);
        m_pData[size_t(m_nLeng++)] = std::move(value);
    }
    void push_front(T value) {
        push_back(std::move(value));
        mFirstNull = 0;
        std::rotate(m_pData.begin(), m_pData.begin() + m_nLeng - 1, m_pData.begin() + m_nLeng);
    }
    void Remove(int32_t i) {
        if (!IsValid(i)) return;
        std::move(m_pData.begin() + i + 1, m_pData.begin() + m_nLeng, m_pData.begin() + i);
        m_pData[size_t(--m_nLeng)] = T();
        mFirstNull = std::min(mFirstNull, i);
    }
    void pop_back() { Remove(m_nLeng - 1); }
    // Sets slot i and enlarges the array if necessary; new slots before it are empty.
    void GrowSet(int32_t i, T value) {
        if (i < 0) return;
        if (i >= m_nLeng) {
            reserve(i + 1);
            m_nLeng = i + 1;
        }
        Set(i, std::move(value));
    }
    int32_t FindNextNull(int32_t i) const {    // first empty slot from i on; size() if there is none
        if constexpr (std::is_arithmetic_v<T>) return m_nLeng;
        const bool isFirst = i <= mFirstNull;
        for (i = std::max(i, mFirstNull); i < m_nLeng && m_pData[size_t(i)];) ++i;
        if (isFirst) mFirstNull = i;
        return std::min(i, m_nLeng);
    }

private:
    int32_t capacity() const { return int32_t(m_pData.size()); }
    std::vector<T> m_pData;
    int32_t m_nLeng = 0;
    mutable int32_t mFirstNull = 0;    // all slots before it are full
};

}
