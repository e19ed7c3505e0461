#pragma once
#include <functional>
#include <map>
#include <string>

#include "base/Value.h"
#include "base/Vector.h"

namespace Orvane {

class LogicServer;

// Simulates the monsters, villagers and the companion Ilsa in the first map of the sample, as its tables describe them.
// It decides ten times a second, on the thread of the server, where they walk and whom they fight, and sends that to
// all clients in the map.
class Valley {
public:
    explicit Valley(const std::string& sources);    // the folder of the game that it plays
    void Open(LogicServer& server);    // call it before a client connects; the server must end before this object

private:
    struct Figure {
        int64_t id = 0;
        int32_t etype = 0, config = 0, model = 0, level = 1;
        std::string name;
        Vector3 home, pos, target, forward;    // it walks from `pos` to `target`
        Vector3 told;                          // the end of the piece of that way that clients know
        float speed = 0;
        int64_t life = 0, fullLife = 0;     // fullLife 0: it can't be hurt
        std::vector<int32_t> skills;        // the last one that is ready is used
        std::map<int32_t, double> ready;    // time at which a skill has cooled down
        std::map<int32_t, double> buffs;    // time at which a buff ends
        int64_t shield = 0;                 // life that its shield still saves, while it has that buff
        double busyUntil = 0;               // until then it strikes or stands after a walk
        double hurtAt = -100;
        double walkedAt = -100;    // when it was last on its way
        bool isGuest = false;      // a player's hero, moved by its client

        bool IsAlive() const { return life > 0; }
    };

    void Fill();
    void Step();
    void Later(double seconds, std::function<void()> work) { mLater.emplace(mNow + seconds, std::move(work)); }

    // Requests of clients; `guest` is the role that asks.
    void Enter(const Value& guest);
    void Leave(int64_t guest) { mFigures.erase(guest); }
    void Raise(int64_t guest, int32_t level);
    void Move(int64_t guest, const Value& request);
    Value Strike(int64_t guest, const Value& request);
    // Called when a player uses an item or a skill. Its row in `item` or `skill_button` names the `life` and the `buffId`
    // that it gives.
    void Give(int64_t guest, const Value& row);

    void Act(Figure& figure);
    void Recover();
    Figure* Find(int64_t id);           // null: it isn't in the map
    Figure* FindAlive(int64_t id);      // null also if it has fallen
    const Figure* FindGuest() const;    // the first player in the map, or null
    Figure* FindFoe(const Figure& figure);
    // Where a monster goes to strike its foe; one that no other figure takes, if there is one.
    Vector3 PlaceBeside(const Figure& foe, const Figure& monster) const;
    void Walk(Figure& figure, const Vector3& target, float speed);
    void TellWay(Figure& figure);                       // the next piece
    Vector3 BesideTrees(const Vector3& place) const;    // the same place, or the nearest one where no tree stands
    // Where to go first on the way to a place: there, or beside a tree that stands in the way.
    Vector3 WayPoint(const Vector3& from, const Vector3& to) const;
    void UseSkill(Figure& figure, int32_t skill, Figure& foe);
    // Called when check box `step` of a skill, or of its bullet (0: none), has found targets. They lose life a little
    // later.
    void Hit(const Figure& attacker, int32_t skill, int32_t step, int32_t bullet, const std::vector<int64_t>& targets);
    void Hurt(int64_t id, int64_t damage);
    void Heal(int64_t id, int64_t life);
    void AddBuff(Figure& figure, int32_t buff);
    void RemoveBuff(Figure& figure, int32_t buff);
    void Revive(Figure& figure);

    Value Described(const Figure& figure) const;
    void Tell(int32_t type, const char* name, Value message, int64_t guest = 0);    // guest 0: sends it to all
    void TellLife(const Figure& figure);
    const Value& MotionOf(int32_t model, int32_t skill) const;
    int64_t StrengthOf(int32_t skill) const;    // ten-thousandths of a usual blow; all parts of a combo have the same
    const Value& Row(const char* table, int64_t key) const;

    LogicServer* mServer = nullptr;
    std::map<std::string, Value> mTables;
    std::vector<Vector3> mTrees;
    std::map<int64_t, Figure> mFigures;
    std::multimap<double, std::function<void()>> mLater;
    double mNow = 0;    // seconds in which at least one player was in the map
};

}
