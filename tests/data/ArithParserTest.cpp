#include <cmath>

#include <gtest/gtest.h>

#include "data/ArithParser.h"
#include "support/LogWatch.h"

using namespace Orvane;

TEST(ArithParser, WorksOutFormulas) {
    struct {
        const char* text;
        float value;
    } cases[] = {{"x=2*-3^2", 18},
                 {"x=10-2-3", 5},
                 {"x=2^3^2", 64},
                 {"x = 2 - -3", 5},
                 {"x=7%4", 3},
                 {"x=8/2*2", 8},
                 {"x=(1+2)-3", 0},
                 {"x=(1+2) - 3", 0},
                 {"x=2*(3+4)*0.5", 7},
                 {"3 + 4", 7},
                 {"x=atk-1", 99},
                 {"x=atk -1", 99},
                 {"x=final_atk*1.5+10", 40},
                 {"x=-2+3", 1},
                 {"x=(-2)*(-3)", 6},
                 {"x=2.", 2},
                 {"x==3", 3},
                 {"x\u3000=\u00A01\u3000+ 2", 3}};
    DefalutParser parser;
    parser.SetProp("atk", 100);
    parser.SetProp("final_atk", 20);
    for (auto& c : cases) EXPECT_FLOAT_EQ(parser.Parse(c.text), c.value) << c.text;
    EXPECT_EQ(parser.Parse(""), 0);
    EXPECT_EQ(parser.Parse("atk = atk * 1.5 + 10"), 160);
    EXPECT_EQ(parser.GetValue("atk"), 160);
    EXPECT_EQ(parser.ParseToInt("x=1-2.5"), -2);
    EXPECT_TRUE(std::isinf(parser.Parse("x=1/0")));
}

TEST(ArithParser, LogsMalformedFormulasAndGivesZero) {
    for (const char* text :
         {"x=(1+2", "x=1+2)", "x=1+(2", "x=1-.5", "x=1,5", "x=1+2,3*4+5", "x=*", "x=-atk", "x=,", "x=1 & 2", "x=)("}) {
        LogWatch log;
        DefalutParser parser;
        parser.SetProp("atk", 1);
        EXPECT_EQ(parser.Parse(text), 0) << text;
        EXPECT_NE(log.text.find("Lexical:表达式格式错误"), log.text.npos) << text;
        EXPECT_EQ(parser.GetValue("x"), 0);
    }
    LogWatch log;
    EXPECT_EQ(DefalutParser().Parse("x=2+lost"), 2);
    EXPECT_EQ(log.text, "Can't find the keyword lost\n");
    for (const char* text : {"   ", "x=", "="}) EXPECT_EQ(DefalutParser().Parse(text), 0) << text;
}
