#include <gtest/gtest.h>

#include "base/Make.h"
#include "script/ScriptState.h"

using namespace Orvane;

namespace {
    struct Point { float x = 0, y = 0; };

    struct Node : Living {
        virtual ~Node() = default;
        int id = 7;
    };
    struct Hero : Node {
        using Listener = Delegate<void(int64_t, std::string)>;
        std::vector<Listener> listeners;
        float mSpeed = 1;

        float speed() const { return mSpeed; }
        void set_speed(float speed) { mSpeed = speed; }
        bool CanReach(Point target, Point& last) const { last = {target.x / 2, target.y}; return target.x < 10; }
        int Play(const std::string& motion, bool isLoop) { return int(motion.size()) * (isLoop ? 2 : 1); }
        void Stop(int) { id = 0; }
        void Stop(const std::string&) { id = 1; }
        void Fail() { throw std::runtime_error("failed"); }
        void Listen(Listener listener) { listeners.push_back(listener); }
        void Leave(Listener listener) { std::erase(listeners, listener); }
        Node* AsNode() { return this; }
        static Point At(float x, float y) { return {x, y}; }
        static Value Echo(Value value) { last = value; return value; }
        static inline Value last;
        static inline int sCount = 3;
        static int count() { return sCount; }
        static void set_count(int count) { sCount = count; }
    };

    struct Script : testing::Test {
        Script() {
            Class<Point>("Point").Field<&Point::x>("x").Field<&Point::y>("y");
            Class<Node>("Node").Field<&Node::id>("id");
            Class<Hero, Node>("Hero")
                .Property<&Hero::speed, &Hero::set_speed>("speed")
                .Method<&Hero::CanReach>("CanReach")
                .Method<&Hero::Play>("Play", true)
                .Method<As<void(int)>(&Hero::Stop)>("Stop")
                .Method<As<void(const std::string&)>(&Hero::Stop)>("Stop")
                .Method<&Hero::Fail>("Fail")
                .Method<&Hero::Listen>("Listen")
                .Method<&Hero::Leave>("Leave")
                .Method<&Hero::AsNode>("AsNode")
                .Method<&Hero::At>("At")
                .Method<&Hero::Echo>("Echo")
                .Property<&Hero::count, &Hero::set_count>("count");
            Class<ScriptState>("ScriptState").Method<&ScriptState::Dispose>("Dispose");
            state = Make<ScriptState>();
            Show("hero", hero.get());
            Show("state", state.get());
        }
        ~Script() { Graveyard::Clear(); }
        template <class T> void Show(const char* name, T* object) {
            ScriptValue<T*>::Push(state->lua, object);
            lua_setglobal(state->lua, name);
        }
        std::string Run(const std::string& code) {
            try { state->Run(code, "test"); } catch (const ScriptError& error) { return error.what(); }
            return "";
        }
        std::shared_ptr<Hero> hero = std::make_shared<Hero>();
        std::shared_ptr<ScriptState> state;
    };
}

TEST_F(Script, ReachesMembersByName) {
    for (auto code : {"hero.speed = 4; assert(hero.speed == 4 and hero.id == 7)",
                      "local ok, last = hero:CanReach(Hero.At(4, 1)); assert(ok and last.x == 2 and last.y == 1)",
                      "assert(hero:Play('run') == 6 and hero:Play('run', false) == 3)",
                      "hero:Stop(5); assert(hero.id == 0); hero:Stop('now'); assert(hero.id == 1)",
                      "assert(hero:AsNode() == hero and hero:AsNode().speed == 4)",
                      "Hero.count = Hero.count + 1; assert(Hero.count == 4)"})
        EXPECT_EQ(Run(code), "") << code;
}

TEST_F(Script, PassesValuesOfAnyType) {
    EXPECT_EQ(Run("assert(Hero.Echo(hero) == hero and Hero.Echo(print) == print and Hero.Echo(nil) == nil)"), "");
    EXPECT_EQ(Run("local t = Hero.Echo({1, 2.5, {a = {'b', true}, [7] = 'seven'}}) "
                  "assert(math.type(t[1]) == 'integer' and t[2] == 2.5 and t[3].a[1] == 'b' and t[3]['7'] == 'seven')"), "");
    EXPECT_EQ(Hero::last[2]["a"][1], Value(true));
    EXPECT_NE(Run("t = {} t.t = t Hero.Echo(t)"), "");
}

TEST_F(Script, HearsOfFaults) {
    EXPECT_EQ(Run("hero:Fail()"), "failed");
    EXPECT_EQ(Run("hero:Play(1)"), "invalid arguments to Hero.Play!");
    EXPECT_EQ(Run("hero:CanReach(io.stdout)"), "invalid arguments to Hero.CanReach!");
    hero.reset();
    EXPECT_EQ(Run("hero:Fail()"), "the object is null");
}

TEST_F(Script, FunctionsListenUntilTheirInterpreterIsGone) {
    EXPECT_EQ(Run("function heard(id, text) sum = id + #text end  hero:Listen(heard) hero:Listen(print) hero:Leave(print)"), "");
    ASSERT_EQ(hero->listeners.size(), 1u);
    hero->listeners[0](4, "abc");
    EXPECT_EQ(Run("assert(sum == 7)"), "");
    EXPECT_EQ(Run("state:Dispose() sum = {}"), "");      // closes once this script has returned
    EXPECT_FALSE(hero->listeners[0]);
    hero->listeners[0](4, "abc");
}
