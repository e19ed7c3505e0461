/*
 * Plays the logic server for tests: it checks a client's handshake against the accounts, then
 * decodes its requests and answers them. Each connection has a Visitor, which cuts the received
 * bytes into messages; the first good handshake gives it the secret and index that later packets
 * need. A request is recorded in the shared World and answered by the test's handler or else by
 * Answer. Events take another way: they queue in the Visitor until the client's requestEvent is
 * there to carry them.
 */
#include "server/LogicServer.h"

#include <deque>

#include "base/Clock.h"
#include "base/Text.h"
#include "net/SkynetCrypt.h"
#include "net/SpPacker.h"
#include "net/SpTypeManager.h"
#include "server/LoginServer.h"
#include "server/Records.h"

namespace Orvane {

namespace {
    // Big-endian: the bytes 1 and 44 give 1 * 256 + 44 = 300. Without the cast a byte above 127
    // could be negative and set all higher bits. Callers check the length first, as missing bytes
    // would just be left out.
    uint32_t Read(std::string_view bytes, size_t at, size_t size) {
        uint32_t number = 0;
        for (char byte : bytes.substr(at, size)) number = number << 8 | uint8_t(byte);
        return number;
    }
    // The reverse of Read: 300 in 2 bytes becomes 1 and 44. Higher bits that don't fit are
    // dropped.
    std::string Written(uint32_t number, size_t size) {
        std::string bytes;
        while (size-- > 0) bytes += char(number >> size * 8);
        return bytes;
    }
    // The length doesn't count its own two bytes, and a message can have at most 65535.
    std::string Framed(const std::string& message) { return Written(uint32_t(message.size()), 2) + message; }
    // Only a view: the text must outlive it.
    std::span<const uint8_t> AsBytes(std::string_view text) {
        return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
    }
    std::string AsText(const SpStream& stream) {
        return {reinterpret_cast<const char*>(stream.Buffer()), size_t(stream.Length())};
    }
}

// Data that all clients share.
struct LogicServer::World {
    static constexpr ptrdiff_t KEPT = 1000;    // of the received requests with one name; at most twice as many
    const std::shared_ptr<Accounts> accounts;
    const std::shared_ptr<SpTypeManager> types;    // only for the server's thread

    mutable std::mutex lock;    // protects the members below
    std::map<std::string, Handler, std::less<>> handlers;
    std::map<std::string, ValueList, std::less<>> roles, requests;
    int64_t lastRole = 1000;
    std::function<void(int64_t role)> leave;

    World(std::shared_ptr<Accounts> accounts, const std::string& schema)
        : accounts(std::move(accounts)), types(SpTypeManager::Import(schema)) {}

    // The first role gets the ID 1001. Fields of `wish` replace the defaults, even the ID, in
    // which case the caller must keep it unique.
    Value AddRole(const std::string& user, const Value& wish) {
        std::lock_guard guard(lock);
        Value role = Value::Map({{"id", ++lastRole},
                                 {"name", "role"},
                                 {"prof", 1},
                                 {"level", 1},
                                 {"sceneId", 1001},
                                 {"createSrvId", 1},
                                 {"registTime", Clock::WallSeconds()},
                                 {"subProf", 0}});
        for (auto& [name, value] : wish.map()) role.Set(name, value);
        roles[user].push_back(role);
        return role;
    }
    // The caller holds the lock. The result is returned by value, so it can be used after the lock
    // is released; for an unknown key it is an empty list or handler.
    template <class Map> static typename Map::mapped_type Find(const Map& map, std::string_view key) {
        auto found = map.find(key);
        return found == map.end() ? typename Map::mapped_type() : found->second;
    }
};

// The server's side of one connection, used only on the server's thread. Whether `secret` is empty
// decides how the next message is read.
struct LogicServer::Visitor : Client {
    World& world;
    std::string user, secret;    // empty before the handshake
    uint32_t index = 0;          // index of the last packet
    Value role;
    uint32_t waitingSession = 0;       // session of the request that waits for events; 0: none
    std::deque<std::string> events;    // events that it hasn't received yet
    // Reused for each message and cleared before each use. A request must be decoded completely
    // before its answer is encoded, since both use `stream`.
    SpStream stream{65536}, packed{65536};

    explicit Visitor(World& world) : world(world) {}

    void OnData(std::string& received) override {
        // One read may bring several messages or a part of one. With the bytes 0, 3, a, b there
        // are 4 of the needed 5, so they stay until more arrive.
        while (received.size() >= 2 && received.size() >= 2 + Read(received, 0, 2)) {
            std::string message = received.substr(2, Read(received, 0, 2));
            received.erase(0, 2 + message.size());
            // After a refused handshake the secret is still empty, so the client can try again on
            // the same connection.
            secret.empty() ? OnHandshake(message) : OnPacket(message);
        }
    }

    void OnEnd() override {
        if (world.leave && !role.IsNone()) world.leave(role["id"].ToLong());
    }

    // user@door#subid:index:mac
    void OnHandshake(const std::string& text) {
        // Throws if the part isn't Base64, which ends the connection.
        auto decode = [](std::string_view part) { return FromBase64(part).value(); };
        // Base64 has none of these separators, so they can be searched for directly. A text that
        // begins with dQ==@ZA==#MQ==:1: has the user u, the door d, the subid 1 and the index 1.
        size_t at = text.find('@'), number = text.find('#', at), colon = text.find(':', number), mac = text.rfind(':');
        std::string subid = decode(text.substr(number + 1, colon - number - 1));
        std::string door = decode(text.substr(at + 1, number - at - 1));
        // The hash covers all before the last colon, so the mac also vouches for the index.
        std::string hash = SkynetCrypt::hashkey(text.substr(0, mac));
        auto account = world.accounts->Find(ParseNumber<int32_t>(subid).value_or(0));
        bool isKnown = account && decode(text.substr(0, at)) == account->user && door == account->door &&
                       decode(text.substr(mac + 1)) == SkynetCrypt::hmac64(hash, account->secret);
        if (isKnown) {
            user = account->user;
            secret = account->secret;
            index = ParseNumber<uint32_t>(text.substr(colon + 1, mac - colon - 1)).value();
        }
        Say("handshake", Framed(isKnown ? "200 OK" : "401 Unauthorized"));
    }

    void OnPacket(std::string packet) {
        // Must come first: session and tag are within these bytes, and in a short packet the index
        // is, too. The secret can't be empty here, as OnData would have taken the message for a
        // handshake.
        for (size_t i = 0; i < std::min<size_t>(packet.size(), 32); ++i) packet[i] ^= secret[i % secret.size()];
        const SpProtocol* protocol =
            packet.size() < 10 ? nullptr : world.types->GetProtocolByTag(int32_t(Read(packet, 4, 2)));
        // A packet is 4 bytes of session, 2 of tag, the packed body and 4 of index, so at least
        // 10. The index must rise by one each time: after a handshake with 1 the first packet has
        // 2. A short packet has no protocol, so its end isn't read.
        if (!protocol || Read(packet, packet.size() - 4, 4) != ++index) throw std::runtime_error("this is no packet");
        uint32_t session = Read(packet, 0, 4);
        Value request = Value::Map();
        if (protocol->request) {
            stream.ClearBuffer();
            // Leaves out the 6 bytes before the body and the 4 after it: of 30 bytes, 20 are
            // unpacked.
            bool isGood = SpPacker::Unpack(AsBytes(packet).subspan(6, packet.size() - 10), stream);
            if (!isGood) throw std::runtime_error("the request is damaged");
            stream.set_Position(0);
            request = FromRecord(world.types->codec().Decode(protocol->request, stream));
        }
        Handler handler;
        {
            std::lock_guard guard(world.lock);
            auto& received = world.requests[protocol->name];
            // At 2000 the oldest 1000 go together, so that the rest needn't be moved for each new
            // request.
            if (std::ssize(received) == 2 * World::KEPT)
                received.erase(received.begin(), received.begin() + World::KEPT);
            received.push_back(request);
            // Taken under the lock but called without it, so that a handler can itself use On,
            // AddRole or requests.
            handler = World::Find(world.handlers, protocol->name);
        }
        // Tells the handler who asks; there is no role before loginPlayer.
        if (!role.IsNone()) request.Set("role", role);
        if (protocol->name == "requestEvent") {
            // Not answered now unless events already wait. The session is kept for the reply that
            // will bring the next ones.
            waitingSession = session;
            return TellEvents();
        }
        Value answer = handler ? handler(request) : Answer(protocol->name, request);
        // A handler that returns nothing leaves the client without a reply.
        if (answer.IsNone() || !protocol->response) return;
        if (!answer.Has("retcode")) answer.Set("retcode", 0);
        Reply(protocol->name, session, Encode(protocol->response, answer));
    }

    Value Answer(const std::string& name, const Value& request) {
        Value answer = request;    // the schema decides which fields the reply repeats
        Value attributes = Value::Map({{"level", role["level"]}, {"hp", 100}, {"hpMax", 100}});
        if (name == "getRoles") {
            std::lock_guard guard(world.lock);
            answer.Set("playerList", World::Find(world.roles, user));
        } else if (name == "createPlayer") {
            Value wish = Value::Map(
                {{"name", request["name"]}, {"prof", request["prof"]}, {"createSrvId", request["serverId"]}});
            answer.Set("player", world.AddRole(user, wish));
        } else if (name == "loginPlayer") {
            std::lock_guard guard(world.lock);
            // Looks only among the roles of this user. If the ID isn't there, `role` stays as it
            // was, and the retcode is true if there is none.
            for (auto& known : World::Find(world.roles, user))
                if (known["id"].ToLong() == request["playerId"].ToLong()) role = known;
            answer.Set("retcode", role.IsNone());
        } else if (name == "tryScene") {
            answer.Set("eid", role["id"]);
            answer.Set("extraAttr", attributes);
        } else if (name == "getPlayerInfo") {
            for (auto* list : {"features", "magicalList"}) answer.Set(list, Value::List());
            for (auto* record : {"extraAttr", "fightAttr"}) answer.Set(record, attributes);
            answer.Set("timestamp", Clock::Wall() / 1000);
        } else if (name == "adjustClock") {
            answer.Set("timestamp", Clock::Wall() / 1000);
        }
        return answer;
    }

    std::string Encode(const SpType* type, const Value& record) {
        stream.ClearBuffer();
        bool isGood = world.types->codec().Encode(type, ToRecord(record), stream);
        if (!isGood) throw std::runtime_error("the record doesn't fit its type");
        return AsText(stream);
    }

    void Reply(const std::string& name, uint32_t session, const std::string& body) {
        packed.ClearBuffer();
        SpPacker::Pack(AsBytes(body), packed);
        // The session tells the client which request this answers. A body packed to 20 bytes gives
        // 4 + 20 + 5 = 29, so 31 with the length. Unlike a request it isn't mixed with the secret.
        Say(name, Framed(Written(session, 4) + AsText(packed) + std::string(5, 0)));
    }

    void Hear(const std::string& event, const Value& record) {
        const SpProtocol* protocol = world.types->GetProtocolByName(event);
        if (!protocol || !protocol->request) throw std::runtime_error("there is no event " + event);
        std::string bytes = Encode(protocol->request, record);
        // An event is sent as the request of its protocol: tag, length and bytes. It isn't packed
        // here, since Reply packs all events of a reply together.
        events.push_back(Written(uint32_t(protocol->tag), 2) + Framed(bytes));
        TellEvents();
    }

    void TellEvents() {
        if (waitingSession == 0 || events.empty()) return;
        std::string told(1, 0);
        // The first byte counts the events, so a reply has at most 255, and the size limit keeps
        // it within the two-byte length. Of 300 small events, 255 are sent now and 45 with the
        // next requestEvent.
        while (!events.empty() && uint8_t(told[0]) < 255 && told.size() + events.front().size() < 60000) {
            ++told[0];
            told += events.front();
            events.pop_front();
        }
        // The session is reset because a request gets only one reply; further events wait for a
        // new one.
        Reply("event", std::exchange(waitingSession, 0), told);
    }
};

LogicServer::LogicServer(std::shared_ptr<Accounts> accounts, const std::string& schema, uint16_t port)
    : GameServer(port), mWorld(std::make_unique<World>(std::move(accounts), schema)) {
    // The server's thread may call Meet from here on, so the world must be complete.
    Start();
}
// The thread must have ended before the world that its visitors use is destroyed.
LogicServer::~LogicServer() { Stop(); }
std::unique_ptr<GameServer::Client> LogicServer::Meet() { return std::make_unique<Visitor>(*mWorld); }

void LogicServer::On(const std::string& request, Handler handler) {
    std::lock_guard guard(mWorld->lock);
    // Replaces an earlier handler for the name; a request that is being answered keeps the one it
    // took.
    mWorld->handlers[request] = std::move(handler);
}

void LogicServer::AddRole(const std::string& user, const Value& role) { mWorld->AddRole(user, role); }

ValueList LogicServer::requests(std::string_view name) const {
    std::lock_guard guard(mWorld->lock);
    return World::Find(mWorld->requests, name);
}

void LogicServer::Push(const std::string& event, Value record, int64_t role) {
    // Runs later, on the server's thread. Role 0 means all connections, even those that haven't
    // logged in. The cast holds because Meet makes only Visitors.
    ForEach([event, record = std::move(record), role](Client& client) {
        auto& visitor = static_cast<Visitor&>(client);
        if (role == 0 || visitor.role["id"].ToLong() == role) visitor.Hear(event, record);
    });
}

void LogicServer::Every(double seconds, std::function<void()> step) { Repeat(seconds, std::move(step)); }
void LogicServer::OnLeave(std::function<void(int64_t role)> leave) { mWorld->leave = std::move(leave); }

// Gives only the encoded record as Base64, without the packing, session and length of a reply.
std::string LogicServer::Encode(const std::string& type, const Value& record) {
    SpStream stream(4096);
    if (!mWorld->types->codec().Encode(mWorld->types->GetType(type), ToRecord(record), stream))
        throw std::runtime_error("the record doesn't fit " + type);
    return ToBase64(AsText(stream));
}

}
