#include <gtest/gtest.h>

#include <numeric>

#include "base/Make.h"
#include "core/GlobalConstant.h"
#include "script/ScriptRun.h"
#include "script/ScriptState.h"

using namespace Orvane;

namespace {
struct Point {
    float x = 0, y = 0;
};
struct Order {
    std::string what;
    int count = 1;
    float mWeight = 0;
    float weight() const { return mWeight; }
    void set_weight(float weight) { mWeight = weight; }
    template <class F> static void Fields(F& field) {
        field("what", &Order::what);
        field("count", &Order::count);
        field("weight", &Order::weight, &Order::set_weight);
    }
};
enum class Mood { Calm, Angry };

struct Node : Living {
    virtual ~Node() = default;
    int id = 7;
};
struct Hero : Node, std::enable_shared_from_this<Hero> {
    using Listener = Delegate<void(int64_t, std::string)>;
    std::vector<Listener> listeners;
    float mSpeed = 1;

    float speed() const { return mSpeed; }
    void set_speed(float speed) { mSpeed = speed; }
    bool CanReach(Point target, Point& last) const {
        last = {target.x / 2, target.y};
        return target.x < 10;
    }
    int Play(const std::string& motion, bool isLoop) { return int(motion.size()) * (isLoop ? 2 : 1); }
    void Follow(const Hero& leader) { id = leader.id; }
    void Stop(int) { id = 0; }
    void Stop(const std::string&) { id = 1; }
    void Fail() { throw std::runtime_error("failed"); }
    void Listen(Listener listener) { listeners.push_back(listener); }
    void Leave(Listener listener) { std::erase(listeners, listener); }
    Node* AsNode() { return this; }
    static Point At(float x, float y) { return {x, y}; }
    static int64_t Sum(int32_t id, const std::string& text, bool isTwice, int64_t far) {
        return (id + int64_t(text.size())) * (isTwice ? 2 : 1) + far;
    }
    static Bytes Turn(const Bytes& bytes) { return {bytes.rbegin(), bytes.rend()}; }
    static std::optional<int> Length(const std::optional<std::string>& text) {
        return text ? std::optional(int(text->size())) : std::nullopt;
    }
    Hero& Grow(int by) { return id += by, *this; }
    std::shared_ptr<Hero> Share() { return shared_from_this(); }
    void Join(Required<void()>) {}
    static int Total(const std::vector<int>& numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0); }
    static int Ask(Delegate<int(std::string)> question) { return question("how many"); }
    static std::shared_ptr<ScriptTable> Fill(std::shared_ptr<ScriptTable> table) {
        table->Set("sum", table->Get<int>(1) + table->Get<int>(2) + int(table->size()) + table->Get<int>("none"));
        return table;
    }
    static Value Echo(Value value) {
        last = value;
        return value;
    }
    static void Report(const ValueMap& values) { last = values; }
    static int Meet(Hero* hero, const Hero& other, Ref<Hero> third) { return (hero == &other) + (third ? 1 : 0); }
    static std::string Pick(int) { return "int"; }
    static std::string Pick(float) { return "float"; }
    static TableOf<Order> List(int count) { return {{"ale", count}}; }
    static inline Value last;
    static inline int sCount = 3;
    static int count() { return sCount; }
    static void set_count(int count) { sCount = count; }
};

struct Script : testing::Test {
    Script() {
        Class<Point>("Game.Point").Constructor<float, float>().Field<&Point::x>("x").Field<&Point::y>("y");
        Class<Order>("Game.Order").Constructor<>().Fields();
        Class<Node>("Node").Field<&Node::id>("id");
        Enum<Mood>("Game.Mood");
        Class<Hero, Node>("Hero")
            .Property<&Hero::speed, &Hero::set_speed>("speed")
            .Setter<&Hero::Follow>("leader")
            .Method<&Hero::CanReach>("CanReach")
            .Method<&Hero::Play>("Play(motion, isLoop)", true)
            .Method<As<void(int)>(&Hero::Stop)>("Stop")
            .Method<As<void(const std::string&)>(&Hero::Stop)>("Stop")
            .Method<&Hero::Fail>("Fail")
            .Method<&Hero::Listen>("Listen")
            .Method<&Hero::Leave>("Leave")
            .Method<&Hero::AsNode>("AsNode")
            .Method<&Hero::At>("At")
            .Method<&Hero::Echo>("Echo")
            .Method<&Hero::Report>("Report")
            .Method<&Hero::Sum>("Sum")
            .Method<&Hero::Turn>("Turn")
            .Method<&Hero::Length>("Length")
            .Method<&Hero::Grow>("Grow")
            .Method<&Hero::Share>("Share")
            .Method<&Hero::Ask>("Ask")
            .Method<&Hero::Join>("Join")
            .Method<&Hero::Total>("Total")
            .Method<&Hero::Fill>("Fill")
            .Method<&Hero::Meet>("Meet")
            .Method<As<std::string(int)>(&Hero::Pick)>("Pick")
            .Method<As<std::string(float)>(&Hero::Pick)>("Pick")
            .Method<&Hero::List>("List")
            .Property<&Hero::count, &Hero::set_count>("count");
        Class<ScriptState>("ScriptState").Method<&ScriptState::Dispose>("Dispose");
        state = Make<ScriptState>();
        Show("hero", hero.get());
        Show("state", state.get());
    }
    ~Script() { Graveyard::Clear(); }
    template <class T> void Show(const char* name, T* object) {
        state->Call([&](lua_State* lua) {
            ScriptValue<T*>::Push(lua, object);
            lua_setglobal(lua, name);
        });
    }
    std::string Run(const std::string& code) {    // what went wrong, without the place, which is always the same
        try {
            state->Run(code, "test");
        } catch (const ScriptError& error) {
            std::string text = error.what();
            text = text.substr(0, text.find("\nstack traceback:"));
            constexpr std::string_view PLACE = "[string \"test\"]:1: ";
            return text.starts_with(PLACE) ? text.substr(PLACE.size()) : "nowhere: " + text;
        }
        return "";
    }
    std::shared_ptr<Hero> hero = std::make_shared<Hero>();
    std::shared_ptr<ScriptState> state;
};
}

TEST_F(Script, ReachesMembersByName) {
    for (auto code :
         {"hero.speed = 4; assert(hero.speed == 4 and hero.id == 7)",
          "local ok, last = hero:CanReach(Hero.At(4, 1)); assert(ok and last.x == 2 and last.y == 1)",
          "assert(hero:Play('run') == 6 and hero:Play('run', false) == 3)",
          "hero:Stop(5); assert(hero.id == 0); hero:Stop('now'); assert(hero.id == 1)",
          "assert(hero:AsNode() == hero and hero:AsNode().speed == 4)",
          "Hero.count = Hero.count + 1; assert(Hero.count == 4)",
          "assert(hero:Grow(2):Grow(3).id == 6 and hero:Grow(0) == hero)",
          "local order = Game.Order(); order.what, order.weight = 'ale', 2;"
          "assert(order.what == 'ale' and order.count == 1 and order.weight == 2)",
          "assert(Game.Point(3, 4).y == 4 and Game.Mood.Angry == 1)",
          "assert(hero:Share() == hero); other = hero; hero = nil; collectgarbage(); assert(other:Share() == other)"})
        EXPECT_EQ(Run(code), "") << code;
}

TEST_F(Script, ConvertsArguments) {
    for (auto code :
         {"assert(Hero.Total{1, nil, '3'} == 4 and Hero.Total(table.pack()) == 0)",
          "assert(tostring(Game.Point(1.1, -2)) == 'Game.Point(1.1, -2)')",
          "assert(Hero.Sum(2, 'abc', true, 9007199254740993) == 9007199254741003)",
          "assert(Hero.Sum('2', 45, nil, 1.9, 'more') == 5 and Hero.Sum() == 0)",    // one form: what converts does
          "assert(Hero.Turn('a\\0b') == 'b\\0a' and Hero.Length('') == 0 and Hero.Length(nil) == nil)",
          "assert(Hero.Ask(function(text) return #text end) == 8 and Hero.Ask(function() return 'none' end) == 0)",
          "assert(coroutine.wrap(function() return Hero.Ask(function(text) return #text end) end)() == 8)",
          "local t = {4, 5}; assert(Hero.Fill(t) == t and t.sum == 11)",
          "assert(Hero.Pick(3) == 'int' and Hero.Pick(6 / 2) == 'int' and Hero.Pick(2.5) == 'float')",
          "local t = Hero.List(3); assert(type(t) == 'table' and t.what == 'ale' and t.count == 3)"})
        EXPECT_EQ(Run(code), "") << code;
}

TEST_F(Script, PassesValuesOfAnyType) {
    EXPECT_EQ(Run("assert(Hero.Echo(hero) == hero and Hero.Echo(print) == print and Hero.Echo(nil) == nil)"), "");
    EXPECT_EQ(Run("local t = Hero.Echo({1, 2.5, {a = {'b', true}}}) "
                  "assert(math.type(t[1]) == 'integer' and t[2] == 2.5 and t[3].a[1] == 'b')"),
              "");
    EXPECT_EQ(Hero::last[2]["a"][1], Value(true));
    EXPECT_EQ(Run("for _, t in ipairs({{[1001] = 'sword'}, {1, 2, x = 3}, {'a', [5] = 'e'}, {1, nil, 3, [9] = 4}, "
                  "                    setmetatable({}, {}), coroutine.create(print)}) do "
                  "  assert(Hero.Echo(t) == t and Hero.Echo({t})[1] == t) end"),
              "");
    EXPECT_EQ(Run("assert(Hero.Echo({['a\\0b'] = 1})['a\\0b'] == 1)"), "");
    EXPECT_EQ(Run("Hero.Report({gained = {[1001] = {2, 3}}, list = setmetatable({'a'}, {})})"), "");
    EXPECT_EQ(Hero::last["gained"]["1001"][1], Value(int64_t(3)));
    EXPECT_EQ(Hero::last["list"][0], Value("a"));
    for (auto name : {"Echo", "Report"}) EXPECT_NE(Run("t = {} t.t = t Hero." + std::string(name) + "(t)"), "");
}

TEST_F(Script, HearsOfFaults) {
    EXPECT_EQ(Run("hero:Fail()"), "Hero.Fail: failed");
    EXPECT_EQ(Run("hero:Play(1)"), "invalid arguments to Hero.Play! argument 1 must be string, not number");
    EXPECT_EQ(Run("hero:Play('a', true, 3)"), "invalid arguments to Hero.Play! argument 3 is one too many");
    EXPECT_EQ(Run("hero:Stop(true, hero)"),
              "invalid arguments to Hero.Stop! it takes (integer) or (string), not (boolean, Hero)");
    EXPECT_EQ(Run("hero.speed = Game.Order()"), "");    // it counts as 0, with a warning
    EXPECT_EQ(Run("hero.leader = nil"), "Hero.leader: the value must be Hero, not nil");
    EXPECT_EQ(Run("hero.Fail(3)"), "Hero.Fail: it is called on a Hero, not on number");
    EXPECT_EQ(Run("hero.speeed = hero.speeed"), "Hero has no 'speeed' to write");
    EXPECT_EQ(Run("hero.Play = 1"), "Hero: 'Play' can only be read");
    EXPECT_EQ(Run("Hero.Ask(function() error('inner') end)"), "inner");
    EXPECT_EQ(Run("hero.Play(Hero)"), "Hero.Play: it is called on a Hero, not on the class Hero");
    EXPECT_EQ(Run("hero:Join(nil)"), "invalid arguments to Hero.Join! argument 1 must be function(), not nil");
    EXPECT_EQ(Run("Hero.Total{1, hero}"), "Hero.Total: element 2 of the table must be integer, not Hero");
    EXPECT_EQ(Run("Hero.Total{first = 1}"), "Hero.Total: the table must be a list from 1 on");
    state->Call([](lua_State* lua) {
        memset(lua_newuserdatauv(lua, 100, 0), 0, 100);    // of a library
        lua_setglobal(lua, "stranger");
    });
    EXPECT_EQ(Run("hero:CanReach(stranger)"),
              "invalid arguments to Hero.CanReach! argument 1 must be Game.Point, not userdata");
    EXPECT_EQ(Run("Hero.Meet(nil, hero)"), "Hero.Meet: it is called on a Hero, not on nil");
    EXPECT_EQ(Run("Hero.Meet(hero, nil)"), "Hero.Meet: argument 1 must be Hero, not nil");
    EXPECT_EQ(Run("assert(Hero.Meet(hero, hero, nil) == 1 and Hero.Meet(hero, hero, hero) == 2)"), "");
    hero.reset();
    EXPECT_EQ(Run("hero:Fail()"), "Hero.Fail: the Hero is gone");
}

TEST_F(Script, WarnsOnceOfNamesThatAreNotThere) {
    GlobalConstant::IS_SHOW_LOG = true;
    testing::internal::CaptureStderr();
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Run("assert(hero.speeed == nil and Game.Mood.Angri == nil and hero.leader == nil)"), "");
    std::string log = testing::internal::GetCapturedStderr();
    for (std::string text : {"[string \"test\"]:1: Hero has no 'speeed' to read", "Game.Mood has no 'Angri' to read",
                             "Hero: 'leader' can only be written"}) {
        size_t at = log.find(text);
        EXPECT_NE(at, log.npos) << text << " is missing in " << log;
        EXPECT_EQ(log.find(text, at + 1), log.npos) << text;
    }
}

TEST_F(Script, EndsCallsThatNeverReturn) {
    ScriptRun::limit = 0.1f;
    for (auto code : {"while true do end", "while true do pcall(function() while true do end end) end",
                      "coroutine.wrap(function() while true do end end)()",
                      "local stuck = setmetatable({}, {__close = function() while true do end end}) "
                      "local routine = coroutine.create(function() local at <close> = stuck coroutine.yield() end) "
                      "coroutine.resume(routine) coroutine.close(routine)",
                      "while true do coroutine.resume(coroutine.create(function() while true do end end)) end"})
        EXPECT_EQ(Run(code), "the scripts have run without a pause for too long: does a loop never end?") << code;
    EXPECT_EQ(Run("local sum = 0 for i = 1, 100 do sum = sum + i end assert(sum == 5050)"), "");
    ScriptRun::limit = 10;
}

TEST(ScriptRun, TellsOfCallsThatNothingEnds) {
    for (std::string code : {"setmetatable({}, {__gc = function() while true do end end}) collectgarbage()",
                             "(('a'):rep(100)):find(('.-'):rep(30) .. 'b')", "(''):rep(math.maxinteger, '')",
                             "table.move({}, 1, math.maxinteger - 1, 2)",
                             "kept = setmetatable({}, {__gc = function() while true do end end})"}) {
        auto hang = [&] {
            alarm(20);    // if nothing tells
            ScriptRun::limit = ScriptRun::patience = 0.05f;
            ScriptRun::onStuck = [](const char* place) {
                write(STDERR_FILENO, place, strlen(place));
                _exit(7);
            };
            auto state = Make<ScriptState>();
            state->Run("\n" + code, "@a.lua");
            state->Dispose();
        };
        EXPECT_EXIT(hang(), testing::ExitedWithCode(7), "^a.lua:2$") << code;
    }
}

TEST_F(Script, HasAnErrorWithoutMemory) {
    ScriptState::memoryLimit = 10 << 20;
    EXPECT_EQ(Run("local all = {} while true do all[#all + 1] = {} end"), "not enough memory");
    EXPECT_EQ(Run("local all = {} for i = 1, 1000 do all[i] = {} end"), "");
    ScriptState::memoryLimit = size_t(2) << 30;
}

TEST_F(Script, ReachesNothingOutsideItsInterpreter) {
    for (auto code : {"for _, name in ipairs({'io', 'dofile', 'loadfile'}) do assert(_G[name] == nil) end",
                      "for name in pairs(os) do assert(('time date clock difftime'):find(name)) end",
                      "for name, lib in pairs(package.loaded) do assert(_G[name] == lib or lib == _G) end",
                      "assert(package.loadlib == nil and package.searchers == nil and not pcall(require, 'lfs') and "
                      "string.dump == nil)",
                      "assert(debug.getregistry == nil and #debug.traceback() > 0 and getmetatable(hero) == false)",
                      "assert(load('return 1')() == 1 and load('return x', 'c', 'bt', {x = 2})() == 2)",
                      "assert(load('\\27Lua', 'c', 'b') == nil and load(function() return nil end))"})
        EXPECT_EQ(Run(code), "") << code;
    EXPECT_NE(Run("\x1BLua"), "");
}

TEST_F(Script, FunctionsListenUntilTheirInterpreterIsGone) {
    EXPECT_EQ(
        Run("function heard(id, text) sum = id + #text end  hero:Listen(heard) hero:Listen(print) hero:Leave(print)"),
        "");
    ASSERT_EQ(hero->listeners.size(), 1u);
    hero->listeners[0](4, "abc");
    EXPECT_EQ(Run("assert(sum == 7)"), "");
    EXPECT_EQ(Run("state:Dispose() sum = {}"), "");    // closes once this script has returned
    EXPECT_FALSE(hero->listeners[0]);
    hero->listeners[0](4, "abc");
}
