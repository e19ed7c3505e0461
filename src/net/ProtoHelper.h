#pragma once
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Delegate.h"
#include "base/Numbers.h"
#include "base/Value.h"
#include "base/Vector.h"
#include "net/SpObject.h"

namespace Orvane {

class VxProto;
class VxProtoParser;

// Builds requests, and reads what the protocol sends: positions and speeds travel as whole hundredths.
class ProtoHelper {
public:
    static SpObject GetObj();                                                       // an empty table for a request
    static int32_t SendProto(std::string_view proto, const SpObject& args = {});    // as ProtoManager's
    struct Field {
        SpKey key;
        SpObject value;
    };
    static void Send(std::string_view proto, std::initializer_list<Field> fields);
    static void RegProto(const std::string& name, Delegate<void(VxProto&)> func,
                         std::shared_ptr<VxProtoParser> parser = {});
    // A record inside an event; no object if it is damaged.
    static SpObject DecodeMsg(std::string_view msg, std::string_view name);

    // The requests.
    static void ChangeFightAsynMode(bool mode);
    static void SendTryScene(int32_t sceneId, int32_t type, const Vector3& scenePos, int64_t dungeonId);
    static void GetPlayerInfo() { SendProto("getPlayerInfo"); }
    static void EnterCompelte() { SendProto("enterComplete"); }
    static void Logout() { SendProto("logout"); }
    static void GetRoles(int32_t serverId);
    static void CreatePlayer(std::string_view nickName, int32_t prof, int32_t serverId);
    static void LoginPlayer(int64_t mPlayerId);
    static void SendTestProto(int32_t index, int64_t timestamp, std::string_view guid);
    static void QueryPlayerData(int64_t id);    // the properties of an entity
    static void SendMotionMoveData(const Vector3& endPos);
    static void SendJumpData(int32_t jumpID);
    static void SendTransmitData(int32_t type, const Vector3& scenePos);
    static void SendSprintData(const Vector3& forward, const Vector3& pos);
    static void SendMoveData(const Vector3& pos, const Vector3& tpos, float speed, int32_t skilling, bool isUpFlying);

    // To the protocol.
    static int64_t ToSpObjFloat(float value) { return Truncate(value * 100.0f); }
    static int64_t ToSpObjDouble(double value) { return Truncate(value * 100.0); }
    static SpObject Vector3ToSpObj(const Vector3& vec);

    // From the protocol. What isn't there, or is no table, gives an empty list.
    static float ToFloat(const SpObject& obj);
    static float ToFloat(int32_t value) { return float(value) * 0.01f; }
    static double ToDouble(const SpObject& obj) { return ToFloat(obj); }
    static Vector3 ToVector3(const SpObject& rowData) {
        return {ToFloat(rowData["x"]), ToFloat(rowData["y"]), ToFloat(rowData["z"])};
    }
    static std::vector<Vector3> ToVector3Array(const SpObject& obj);
    static std::vector<int32_t> ToIntArray(const SpObject& rowData);
    static std::vector<int64_t> ToLongArray(const SpObject& rowData);
    static std::vector<std::string> ToStringArray(const SpObject& rowData);
    // Of records {key, value}; the second with values of any type. The third: of the fields of a record.
    static std::vector<std::pair<std::string, int32_t>> ToKeyValuePairList(const SpObject& obj);
    static std::vector<std::pair<std::string, Value>> ToKeyValuePairListEx(const SpObject& obj);
    static std::vector<std::pair<std::string, Value>> ToKeyList(const SpObject& obj);
    static void Convert2PropDic(const SpObject& objs, ValueMap& lists);    // no object: the map stays as it is
};

}
