#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// The transparent renderers below it are drawn together, where it stands in the order of sorting: nothing comes between
// them. Among themselves they keep their own order.
class SortingGroup final : public Component {
public:
    int sortingLayer = 0;
    int sortingOrder = 0;

    static int count() { return sCount; }                // how many are active
    uint64_t number() const { return mNumber.value; }    // in the order of creation

    template <class F> static void Fields(F& field) {
        field("sortingLayer", &SortingGroup::sortingLayer);
        field("sortingOrder", &SortingGroup::sortingOrder);
    }

protected:
    void OnActiveChanged() override;

private:
    static inline int sCount = 0;
    static inline uint64_t sNumbers = 0;
    struct Number {
        uint64_t value = ++sNumbers;
    };
    Uncopied<Number> mNumber;
};

}
