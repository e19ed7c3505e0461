/*
 * Checks that VersionInfo::Read takes sizes beyond 32 bits and gives nothing for text that is not
 * a complete JSON object.
 */
#include "resources/VersionInfo.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(VersionInfo, IsReadFromJson) {
    auto info = VersionInfo::Read(R"({"name":"ui/a.bundle","md5":"0A","size":5000000000})");
    ASSERT_TRUE(info);
    EXPECT_EQ(info->name() + info->md5() + info->hash(), "ui/a.bundle0A");
    EXPECT_EQ(info->size(), 5000000000);
    for (auto* text : {"", "[]", "{\"name\":"}) EXPECT_FALSE(VersionInfo::Read(text)) << text;
}
