#include "core/VxKeyValue.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {
std::string TextOf(const VxListValue& list) {
    std::string text;
    for (auto& pair : list.GetList()) text += pair->key + "=" + pair->value.ToText() + " ";
    return text;
}
}

TEST(VxListValue, NamesValuesByTheirPlace) {
    auto list = VxKeyValuePool::GetListValue();
    for (int value : {7, 8}) list->AddValue(value);
    list->UpdateID(int64_t(42));
    list->AddValue(9.5f);
    list->UpdateValue(1, "new");
    for (int nowhere : {-1, 4}) list->UpdateValue(nowhere, 0);
    EXPECT_EQ(TextOf(*list), "1=7 2=new id=42 3=9.5 ");
    list->SetCount(3, 4);
    list->AddValue("next");
    EXPECT_EQ(TextOf(*list), "count=12 1=next ");
}

TEST(VxListValue, ReturnsToThePoolWithItsPairs) {
    auto list = VxKeyValuePool::GetListValue();
    for (int i = 0; i < 3; ++i) list->AddValue(i);
    list->SetCount(1, 1);
    auto* pair = list->GetList()[0].get();
    auto* raw = list.get();
    list->Destory();
    EXPECT_EQ(VxKeyValuePool::ValueCount, 3);
    EXPECT_EQ(VxKeyValuePool::GetValue("k", 1).get(), pair);    // the oldest first
    list = VxKeyValuePool::GetListValue();
    EXPECT_EQ(list.get(), raw);
    list->AddValue(1);
    EXPECT_EQ(TextOf(*list), "1=1 ");
    EXPECT_EQ(VxKeyValuePool::ListCount, 1);

    VxKeyValuePool::USE_POOL = false;
    list->Destory();
    EXPECT_NE(VxKeyValuePool::GetListValue().get(), raw);
    EXPECT_EQ(VxKeyValuePool::ListCount, 1);
}
