// The game's protocol compared with Protocol Buffers for the same records: "Plain" with a generated class for each
// record, "Dynamic" with records that are only known at run time, like ours. A move, the events and the poll's reply
// are packed as they travel, on both sides.
#include <cstdlib>

#include <benchmark/benchmark.h>
#include <google/protobuf/dynamic_message.h>

#include "ProtocolBench.pb.h"
#include "net/SpCache.h"
#include "net/SpPacker.h"
#include "net/SpRpc.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int ROLES = 10, EVENTS = 50;
// Short enough that a whole event stays below 256 bytes, which the one-byte lengths in PollReply
// and PollReplyPlain need.
const std::string MESSAGE(40, 'm');

const char SCHEMA[] = R"(
        .Position {
            x 0 : integer
            y 1 : integer
            z 2 : integer
        }
        move 1 {
            request {
                curpos 0 : Position
                tarpos 1 : Position
                speed 2 : integer
                skilling 3 : integer
                isFlying 4 : boolean
            }
            response {
                retcode 0 : integer
            }
        }
        .Event {
            eid 0 : integer
            pos 1 : Position
            type 2 : integer
            state 3 : integer
            msg 4 : string
        }
        .Events {
            events 0 : *Event
        }
        .Role {
            id 0 : integer
            name 1 : string
            prof 2 : integer
            level 3 : integer
            sceneId 4 : integer
            createSrvId 5 : integer
            registTime 6 : integer
            subProf 7 : integer
        }
        getRoles 2 {
            response {
                retcode 0 : integer
                playerList 1 : *Role
            }
        }
        event 3 {
            request {
                eid 0 : integer
                pos 1 : Position
                type 2 : integer
                state 3 : integer
                msg 4 : string
            }
        }
    )";

// Packs messages of Protocol Buffers like ours.
struct PlainPacker {
    Bytes plain;
    SpStream packed{65535};
    void Write(const google::protobuf::Message& message) {
        // SerializeToArray needs the room beforehand and fails if there is too little, so the
        // buffer gets the exact size of the message first.
        plain.resize(message.ByteSizeLong());
        packed.ClearBuffer();
        // Stops the program on failure, as the time of a message that was not written would mean
        // nothing.
        if (!message.SerializeToArray(plain.data(), int(plain.size())) || !SpPacker::Pack(plain, packed)) std::abort();
    }
};

// Runs the work until its buffers have their size, then counts its allocations.
template <class Work> void Run(benchmark::State& state, int64_t records, Work work) {
    for (int i = 0; i < 100; ++i) work();
    int64_t before = allocations;
    for (auto _ : state) work();
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    state.SetItemsProcessed(state.iterations() * records);
}

// The state of one benchmark on our side: the types from SCHEMA, the rpc they are attached to and
// the streams that are used again in each run. Encode leaves its result in plain, from where the
// benchmarks pack, decode or copy it.
struct Ours {
    std::unique_ptr<SpRpc> rpc = SpRpc::Create(".package {\n type 0 : integer\n}", "package");
    std::shared_ptr<SpTypeManager> types = SpTypeManager::Import(SCHEMA);
    SpStream packed{65535}, plain{65535}, record{65535};
    Ours() { rpc->Attach(types); }

    static SpObject Table() { return SpCache::Instance()->GetCacheSpObj(SpObject::SEND); }
    static SpObject Position(int64_t x, int64_t y, int64_t z) {
        SpObject position = Table();
        position.Insert("x", x);
        position.Insert("y", y);
        position.Insert("z", z);
        return position;
    }
    void Encode(const char* type, const SpObject& record) {
        // Cleared first, so that plain holds this one record afterwards. Whoever needs the record
        // before it must have copied it by then, as PollReply does into its body.
        plain.ClearBuffer();
        if (!types->codec().Encode(types->GetType(type), record, plain)) std::abort();
    }
};

// The keys must be spelled as in SCHEMA. id and registTime go in as int64_t and the other numbers
// as int, which matches the AsLong and AsInt calls in RolesDecode.
SpObject MakeRoles() {
    SpObject roles = Ours::Table(), list = Ours::Table();
    for (int i = 0; i < ROLES; ++i) {
        SpObject role = Ours::Table();
        role.Insert("id", int64_t(100200300 + i));
        role.Insert("name", "Annabel");
        role.Insert("prof", 3);
        role.Insert("level", 100 + i);
        role.Insert("sceneId", 2001);
        role.Insert("createSrvId", 3);
        role.Insert("registTime", int64_t(1700000000));
        role.Insert("subProf", 0);
        list.Append(role);
    }
    roles.Insert("retcode", 0);
    roles.Insert("playerList", list);
    return roles;
}
// Adds to what the message holds, so it is meant for an empty one: a second call would make 20
// roles. retcode and subProf, which MakeRoles sets to 0, are not set here.
void Fill(plain::Roles& roles) {
    for (int i = 0; i < ROLES; ++i) {
        auto* role = roles.add_playerlist();
        role->set_id(100200300 + i);
        role->set_name("Annabel");
        role->set_prof(3);
        role->set_level(100 + i);
        role->set_sceneid(2001);
        role->set_createsrvid(3);
        role->set_registtime(1700000000);
    }
}

// The same values as in Fill for plain::Entity; both must change together, or the two sides no
// longer carry the same event. Only eid depends on i.
SpObject MakeEvent(int i) {
    SpObject event = Ours::Table();
    event.Insert("eid", int64_t(5000000 + i));
    event.Insert("pos", Ours::Position(12345, -200, 67890));
    event.Insert("type", 3);
    event.Insert("state", 1);
    event.Insert("msg", MESSAGE);
    return event;
}
// Overwrites each field that it sets and adds nothing, so one message can be filled again and
// again, as in PollReplyPlain.
void Fill(plain::Entity& event, int i) {
    event.set_eid(5000000 + i);
    event.mutable_pos()->set_x(12345);
    event.mutable_pos()->set_y(-200);
    event.mutable_pos()->set_z(67890);
    event.set_type(3);
    event.set_state(1);
    event.set_msg(MESSAGE);
}
}

static void MoveRequest(benchmark::State& state) {
    Ours ours;
    int session = 0;
    Run(state, 1, [&] {
        // The arguments are built anew inside the measured work, because MoveRequestPlain also
        // fills its message there.
        SpObject args = Ours::Table();
        args.Insert("curpos", Ours::Position(12345, -200, 67890));
        args.Insert("tarpos", Ours::Position(12400, -200, 68000));
        args.Insert("speed", int64_t(500));
        args.Insert("skilling", 0);
        args.Insert("isFlying", false);
        ours.packed.ClearBuffer();
        benchmark::DoNotOptimize(ours.rpc->Request("move", args, ++session, ours.packed, false));
        // No reply ever comes here, so the session is given up right after its request. Without
        // this, the requests that still wait could pile up over the run.
        ours.rpc->Forget(session);
    });
}
BENCHMARK(MoveRequest);

static void MoveRequestPlain(benchmark::State& state) {
    plain::Move move;
    PlainPacker packer;
    Run(state, 1, [&] {
        // Clear keeps the memory of the two positions, so filling them again need not allocate.
        // skilling and isFlying stay unset, where MoveRequest gives 0 and false.
        move.Clear();
        auto fill = [](plain::Position* position, int64_t x, int64_t y, int64_t z) {
            position->set_x(x);
            position->set_y(y);
            position->set_z(z);
        };
        fill(move.mutable_curpos(), 12345, -200, 67890);
        fill(move.mutable_tarpos(), 12400, -200, 68000);
        move.set_speed(500);
        packer.Write(move);
    });
}
BENCHMARK(MoveRequestPlain);

static void RolesEncode(benchmark::State& state) {
    Ours ours;
    // Built once outside the work, so only the encoding is measured, not the making of the tables.
    SpObject roles = MakeRoles();
    Run(state, ROLES, [&] { ours.Encode("getRoles.response", roles); });
}
BENCHMARK(RolesEncode);

static void RolesEncodePlain(benchmark::State& state) {
    plain::Roles roles;
    // Ten roles need far less than this. SerializeToArray writes nothing past the size it is
    // given.
    char buffer[10000];
    Fill(roles);
    Run(state, ROLES, [&] { benchmark::DoNotOptimize(roles.SerializeToArray(buffer, sizeof(buffer))); });
}
BENCHMARK(RolesEncodePlain);

static void RolesDecode(benchmark::State& state) {
    Ours ours;
    // Encoded once; the bytes stay in ours.plain, and the work below reads them again in each run.
    ours.Encode("getRoles.response", MakeRoles());
    const SpType* type = ours.types->GetType("getRoles.response");
    Run(state, ROLES, [&] {
        // Back to the start of the stream, so that each run decodes the same reply from its first
        // byte.
        ours.plain.set_Position(0);
        SpObject roles = ours.types->codec().Decode(type, ours.plain);
        // Reading the values belongs to the work, as a game would do it too, and the sum keeps the
        // compiler from dropping the reads. RolesDecodePlain and RolesDecodeDynamic add up the
        // same fields, all without subProf.
        int64_t sum = 0;
        for (auto& [key, role] : roles["playerList"].AsTable()) {
            sum += role["id"].AsLong() + role["prof"].AsInt() + role["level"].AsInt() + role["sceneId"].AsInt() +
                   role["createSrvId"].AsInt() + role["registTime"].AsLong() + int64_t(role["name"].AsString().size());
        }
        benchmark::DoNotOptimize(sum);
    });
}
BENCHMARK(RolesDecode);

static void RolesDecodePlain(benchmark::State& state) {
    plain::Roles roles;
    Fill(roles);
    std::string data = roles.SerializeAsString();
    Run(state, ROLES, [&] {
        // Parsing clears the message first, so the list holds ten roles after each run and does
        // not grow.
        roles.ParseFromString(data);
        int64_t sum = 0;
        for (auto& role : roles.playerlist()) {
            sum += role.id() + role.prof() + role.level() + role.sceneid() + role.createsrvid() + role.registtime() +
                   int64_t(role.name().size());
        }
        benchmark::DoNotOptimize(sum);
    });
}
BENCHMARK(RolesDecodePlain);

namespace {
// The message is built from the descriptor alone, without the generated class, though its content
// comes from one. factory has to stay the first member: members are destroyed in reverse order,
// and the factory must outlive the messages that it made.
struct Dynamic {
    google::protobuf::DynamicMessageFactory factory;
    // New hands the message to the caller, so the unique_ptr has to delete it.
    std::unique_ptr<google::protobuf::Message> roles{factory.GetPrototype(plain::Roles::descriptor())->New()};
    std::string data;
    Dynamic() {
        plain::Roles filled;
        Fill(filled);
        data = filled.SerializeAsString();
        roles->ParseFromString(data);
    }
};
}

static void RolesEncodeDynamic(benchmark::State& state) {
    Dynamic dynamic;
    char buffer[10000];
    Run(state, ROLES, [&] { benchmark::DoNotOptimize(dynamic.roles->SerializeToArray(buffer, sizeof(buffer))); });
}
BENCHMARK(RolesEncodeDynamic);

static void RolesDecodeDynamic(benchmark::State& state) {
    Dynamic dynamic;
    // The fields are looked up by name once, before the work, so that only access through
    // reflection is measured.
    auto* list = dynamic.roles->GetDescriptor()->FindFieldByName("playerList");
    std::vector<const google::protobuf::FieldDescriptor*> numbers;
    // The order matters: the first two are read with GetInt64 and the rest with GetInt32 below.
    // Reflection ends the program if the call does not match the type of the field, so another
    // 64-bit field needs a new limit for k.
    for (auto name : {"id", "registTime", "prof", "level", "sceneId", "createSrvId"})
        numbers.push_back(list->message_type()->FindFieldByName(name));
    auto* name = list->message_type()->FindFieldByName("name");
    Run(state, ROLES, [&] {
        dynamic.roles->ParseFromString(dynamic.data);
        auto* reflection = dynamic.roles->GetReflection();
        int64_t sum = 0;
        for (int i = 0, count = reflection->FieldSize(*dynamic.roles, list); i < count; ++i) {
            auto& role = reflection->GetRepeatedMessage(*dynamic.roles, list, i);
            auto* fields = role.GetReflection();
            // GetStringReference fills this only if the field is not stored as a std::string, and
            // otherwise refers to the field itself. It must live as long as the reference is in
            // use.
            std::string spare;
            for (size_t k = 0; k < numbers.size(); ++k)
                sum += k < 2 ? fields->GetInt64(role, numbers[k]) : fields->GetInt32(role, numbers[k]);
            sum += int64_t(fields->GetStringReference(role, name, &spare).size());
        }
        benchmark::DoNotOptimize(sum);
    });
}
BENCHMARK(RolesDecodeDynamic);

static void RolesPack(benchmark::State& state) {
    Ours ours;
    ours.Encode("getRoles.response", MakeRoles());
    Run(state, ROLES, [&] {
        // Emptied in each run, so that packed holds one reply and not a growing row of them.
        ours.packed.ClearBuffer();
        benchmark::DoNotOptimize(SpPacker::Pack(ours.plain, ours.packed));
    });
}
BENCHMARK(RolesPack);

static void RolesUnpack(benchmark::State& state) {
    Ours ours;
    ours.Encode("getRoles.response", MakeRoles());
    SpPacker::Pack(ours.plain, ours.packed);
    Run(state, ROLES, [&] {
        // Once packed, the encoded roles are no longer needed in plain, so the same stream takes
        // the unpacked bytes.
        ours.plain.ClearBuffer();
        benchmark::DoNotOptimize(SpPacker::Unpack(ours.packed, ours.plain));
    });
}
BENCHMARK(RolesUnpack);

// Encoding and packing an event of the server with all of its records.
static void EventsEncode(benchmark::State& state) {
    Ours ours;
    SpObject events = Ours::Table(), list = Ours::Table();
    // The events are made before the work, as in EventsEncodePlain, so both measure just encoding
    // and packing.
    for (int i = 0; i < EVENTS; ++i) list.Append(MakeEvent(i));
    events.Insert("events", list);
    Run(state, EVENTS, [&] {
        ours.Encode("Events", events);
        ours.packed.ClearBuffer();
        benchmark::DoNotOptimize(SpPacker::Pack(ours.plain, ours.packed));
    });
}
BENCHMARK(EventsEncode);

static void EventsEncodePlain(benchmark::State& state) {
    plain::Events events;
    PlainPacker packer;
    for (int i = 0; i < EVENTS; ++i) Fill(*events.add_events(), i);
    // Write does both steps that EventsEncode does: it serializes the message and then packs it.
    Run(state, EVENTS, [&] { packer.Write(events); });
}
BENCHMARK(EventsEncodePlain);

// Decoding the reply of the long poll: records of different protocols, one after the other, each behind its length.
static void PollReply(benchmark::State& state) {
    Ours ours;
    Bytes body;
    for (int i = 0; i < EVENTS; ++i) {
        ours.Encode("event.request", MakeEvent(i));
        std::span<const uint8_t> record = ours.plain;
        // One byte for the length, then the record: 90 bytes of record take 91 in the body. A
        // record above 255 bytes would get a wrong length and shift all that follow. The copy must
        // be made before the next Encode clears ours.plain.
        body.push_back(uint8_t(record.size()));
        body.insert(body.end(), record.begin(), record.end());
    }
    ours.packed.ClearBuffer();
    SpPacker::Pack(body, ours.packed);
    Run(state, EVENTS, [&] {
        ours.plain.ClearBuffer();
        SpPacker::Unpack(ours.packed, ours.plain);
        // Only a view into ours.plain, so that stream must stay as it is until the last event is
        // read.
        std::span<const uint8_t> data = ours.plain;
        int64_t sum = 0;
        for (int i = 0; i < EVENTS; ++i) {
            // Decode reads from a stream, so each record is put into one of its own. With a length
            // of 90, the record is bytes 1 to 90 and the next length is at 91.
            ours.record.FillBuffer(data.subspan(1, data[0]));
            data = data.subspan(size_t(data[0]) + 1);
            // 3 is the number of the event protocol in SCHEMA, whose request was encoded above. It
            // is passed directly because the records carry only their length.
            auto event = ours.rpc->Decode(ours.record, 3);
            sum += event->arg["eid"].AsLong() + event->arg["pos"]["x"].AsLong() + event->arg["pos"]["z"].AsLong() +
                   event->arg["type"].AsInt() + int64_t(event->arg["msg"].AsString().size());
        }
        benchmark::DoNotOptimize(sum);
    });
}
BENCHMARK(PollReply);

static void PollReplyPlain(benchmark::State& state) {
    Bytes body;
    plain::Entity event;
    for (int i = 0; i < EVENTS; ++i) {
        // The same message serves all records, as Fill sets the same fields each time.
        Fill(event, i);
        std::string record = event.SerializeAsString();
        body.push_back(uint8_t(record.size()));
        body.insert(body.end(), record.begin(), record.end());
    }
    SpStream packed{65535}, unpacked{65535};
    SpPacker::Pack(body, packed);
    Run(state, EVENTS, [&] {
        unpacked.ClearBuffer();
        SpPacker::Unpack(packed, unpacked);
        std::span<const uint8_t> data = unpacked;
        int64_t sum = 0;
        for (int i = 0; i < EVENTS; ++i) {
            // Parses straight from the unpacked bytes behind the length. The message is cleared by
            // the parsing, so nothing of the event before it is left in it.
            if (!event.ParseFromArray(data.data() + 1, data[0])) std::abort();
            data = data.subspan(size_t(data[0]) + 1);
            // The same fields as in PollReply; y and state are left out on both sides.
            sum += event.eid() + event.pos().x() + event.pos().z() + event.type() + int64_t(event.msg().size());
        }
        benchmark::DoNotOptimize(sum);
    });
}
BENCHMARK(PollReplyPlain);
