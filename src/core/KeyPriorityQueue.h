#pragma once
#include <cstdint>
#include <utility>
#include <vector>

#include "base/Multicast.h"

namespace Orvane {

// A heap whose head has the smallest priority, and whose entries can also be removed by their key. Of entries with the
// same priority any may come first, mostly a later one. Functions return V() when there is no such entry.
template <class K, class V, class P> class KeyPriorityQueue {
public:
    void Enqueue(K key, V value, P priority) {
        V oldHead = Head();
        if (++mSize == int32_t(mHeaps.size())) mHeaps.emplace_back();
        SiftUp(mSize, {std::move(key), std::move(value), std::move(priority)});
        OnHeadChanged(oldHead);
    }
    V Dequeue() {
        V value = mSize ? RemoveAt(1) : V();
        OnHeadChanged(V());
        return value;
    }
    const V& Peek() const { return mHeaps[mSize ? 1 : 0].value; }

    V Remove(const K& key) {    // the first entry with that key
        for (int32_t i = 1; i <= mSize; ++i) {
            if (mHeaps[i].key != key) continue;
            V oldHead = Head();
            V value = RemoveAt(i);
            OnHeadChanged(oldHead);
            return value;
        }
        return V();
    }
    // The first value with at most that priority which `match` accepts: a node, then all to its left, then its right.
    template <class F> V FindByPriority(const P& priority, F&& match) const {
        return mSize ? Search(priority, 1, match) : V();
    }
    void Clear() {
        mHeaps.resize(1);
        mSize = 0;
    }

    int32_t Count() const { return mSize; }
    std::vector<K> Keys() const { return All(&Node::key); }    // in heap order, which is not sorted
    std::vector<V> Values() const { return All(&Node::value); }

    // Called with the old and the new head when the head has changed; after a Dequeue the old one is V().
    Multicast<V, V> firstElementChanged;

private:
    struct Node {
        K key{};
        V value{};
        P priority{};
    };

    static bool IsHigher(const P& a, const P& b) { return a <= b; }
    V Head() const { return firstElementChanged ? Peek() : V(); }    // a copy is needed only when somebody listens
    void OnHeadChanged(const V& oldHead) {
        if (firstElementChanged && Peek() != oldHead)
            firstElementChanged(oldHead, V(Peek()));    // a listener may change the queue
    }

    void SiftUp(int32_t i, Node node) {
        for (; i > 1 && IsHigher(node.priority, mHeaps[i / 2].priority); i /= 2) mHeaps[i] = std::move(mHeaps[i / 2]);
        mHeaps[i] = std::move(node);
    }
    void SiftDown(int32_t i) {
        for (int32_t best = i;; i = best) {
            for (int32_t child : {2 * i, 2 * i + 1})
                if (child <= mSize && IsHigher(mHeaps[child].priority, mHeaps[best].priority)) best = child;
            if (best == i) return;
            std::swap(mHeaps[i], mHeaps[best]);
        }
    }
    V RemoveAt(int32_t i) {
        std::swap(mHeaps[i], mHeaps[mSize]);
        V value = std::exchange(mHeaps[mSize--], Node()).value;
        if (i > mSize) return value;
        if (i > 1 && IsHigher(mHeaps[i].priority, mHeaps[i / 2].priority)) SiftUp(i, std::move(mHeaps[i]));
        else SiftDown(i);
        return value;
    }
    template <class F> V Search(const P& priority, int32_t i, F& match) const {
        if (i > mSize || !IsHigher(mHeaps[i].priority, priority)) return V();
        if (mHeaps[i].value != V() && match(mHeaps[i].value)) return mHeaps[i].value;
        V left = Search(priority, 2 * i, match);
        return left != V() ? left : Search(priority, 2 * i + 1, match);
    }
    template <class T> std::vector<T> All(T Node::*member) const {
        std::vector<T> all;
        for (int32_t i = 1; i <= mSize; ++i) all.push_back(mHeaps[i].*member);
        return all;
    }

    std::vector<Node> mHeaps = std::vector<Node>(1);    // from slot 1 on; the children of i are 2i and 2i + 1
    int32_t mSize = 0;
};

}
