/*
 * Exposes the network layer to scripts: packet buffers, connection and player records, and the
 * login, connection and protocol managers. RegisterNetForScripts is one chain of registrations per
 * C++ type, where the string is the name a script uses and the template argument is the C++ member
 * behind it. NewBuffer is the one adapter: it stands between a script's request for a buffer of a
 * given capacity and the ByteBuf constructor.
 */
#include "scriptapi/NetScript.h"

#include "context/ConnectParams.h"
#include "context/PlayerInfo.h"
#include "net/ByteBuf.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    std::shared_ptr<ByteBuf> NewBuffer(int32_t capacity) {
        // Claimed before the buffer is allocated, so a refused claim leaves nothing to free. The
        // clamp must come before the cast: -1 claims 0, while size_t(-1) would be the largest
        // value the type holds.
        auto claim = ScriptState::Claim(size_t(std::max(capacity, 0)));
        // The lambda's body never reads claim. The capture alone keeps it alive as long as the
        // buffer, so it must not be dropped as unused.
        return {new ByteBuf(capacity), [claim](ByteBuf* buffer) { delete buffer; }};
    }
}

void RegisterNetForScripts() {
    // As picks one overload by its signature. WriterIndex and ReaderIndex each register two under
    // one name: without an argument they return the index, with an int32_t they take a new one.
    Class<ByteBuf>("Orvane.Core.ByteBuf")
        .Constructor<&NewBuffer>()
        .Constructor<Bytes>()
        .Method<&ByteBuf::Release>("Release")
        .Method<&ByteBuf::Duplicate>("Duplicate")
        .Method<&ByteBuf::GetRaw>("GetRaw")
        .Method<As<int32_t() const>(&ByteBuf::WriterIndex)>("WriterIndex")
        .Method<As<ByteBuf&(int32_t)>(&ByteBuf::WriterIndex)>("WriterIndex")
        .Method<As<int32_t() const>(&ByteBuf::ReaderIndex)>("ReaderIndex")
        .Method<As<ByteBuf&(int32_t)>(&ByteBuf::ReaderIndex)>("ReaderIndex")
        .Method<&ByteBuf::ReadableBytes>("ReadableBytes")
        .Method<&ByteBuf::ReadByte>("ReadByte")
        .Method<&ByteBuf::ReadShort>("ReadShort")
        .Method<&ByteBuf::ReadInt>("ReadInt")
        .Method<&ByteBuf::ReadUTF8>("ReadUTF8")
        .Method<&ByteBuf::WriteByte>("WriteByte")
        .Method<&ByteBuf::WriteShort>("WriteShort")
        .Method<&ByteBuf::WriteInt>("WriteInt")
        .Method<&ByteBuf::WriteUTF8>("WriteUTF8");

    // The long constructor is positional: strings at 1, 3, 5 to 8 and 11, numbers at 2, 4, 9 and
    // 10. Swapping two arguments of the same type still compiles.
    Class<ConnectParams>("Orvane.ConnectParams")
        .Constructor<>()
        .Constructor<std::string, int32_t, std::string, int32_t, std::string, std::string, std::string, std::string,
                     int32_t, int32_t, std::string>()
        .Fields();
    Class<PlayerBrief>("Orvane.PlayerBrief").Constructor<>().Fields();

    Class<PlayerInfo>("Orvane.PlayerInfo")
        .Field<&PlayerInfo::playerId>("playerId")
        .Field<&PlayerInfo::entityId>("entityId")
        .Field<&PlayerInfo::name>("name")
        .Field<&PlayerInfo::prof>("prof")
        .Field<&PlayerInfo::level>("level")
        .Field<&PlayerInfo::petEntityId>("petEntityId")
        .Field<&PlayerInfo::petMagicList>("petMagicList")
        .Field<&PlayerInfo::petConfigID>("petConfigID")
        .Field<&PlayerInfo::mapId>("mapId")
        .Field<&PlayerInfo::mapX>("mapX")
        .Field<&PlayerInfo::mapY>("mapY")
        .Field<&PlayerInfo::mapZ>("mapZ")
        .Field<&PlayerInfo::timestamp>("timestamp")
        .Field<&PlayerInfo::registTime>("registTime")
        .Field<&PlayerInfo::dungeonId>("dungeonId")
        .Field<&PlayerInfo::gangName>("gangName")
        .Field<&PlayerInfo::vip>("vip")
        .Field<&PlayerInfo::rechange>("rechange")
        .Field<&PlayerInfo::weaponId>("weaponId")
        .Field<&PlayerInfo::magicalList>("magicalList")
        .Field<&PlayerInfo::features>("features");

    // playerInfo and mPlayerInfo are two script names for the same getter, so a change to it
    // reaches scripts using either.
    Class<LoginManager>("Orvane.Game.LoginManager")
        .Method<&LoginManager::IsLogined>("IsLogined")
        .Method<&LoginManager::HasRole>("HasRole")
        .Method<&LoginManager::EnterGame>("EnterGame")
        .Property<&LoginManager::subid>("subid")
        .Property<&LoginManager::playerInfo>("playerInfo")
        .Property<&LoginManager::playerInfo>("mPlayerInfo")
        .Field<&LoginManager::mPlayerList>("mPlayerList")
        .Property<&LoginManager::isLogicConnected>("isLogicConnected")
        .Property<&LoginManager::isRolesFetched>("isRolesFetched")
        .Property<&LoginManager::isLogicLogined>("isLogicLogined");

    Class<NetworkManager>("Orvane.Game.NetworkManager")
        .Method<&NetworkManager::Disconnect>("Disconnect")
        .Method<&NetworkManager::IsConnected>("IsConnected");

    // specialPaused is the one property here with a setter; the other four pass only a getter.
    // SendProto is bound to the overload taking a tag and Bytes, not a ByteBuf.
    Class<ProtoManager>("Orvane.Game.ProtoManager")
        .Method<As<int32_t(int32_t, const Bytes&)>(&ProtoManager::SendProto)>("SendProto(tag, buff)")
        .Property<&ProtoManager::specialPaused, &ProtoManager::set_specialPaused>("specialPaused")
        .Property<&ProtoManager::serverTimeSeconds>("serverTimeSeconds")
        .Property<&ProtoManager::serverTimeMilliSeconds>("serverTimeMilliSeconds")
        .Property<&ProtoManager::delay>("delay")
        .Property<&ProtoManager::ping>("ping")
        .Field<&ProtoManager::mDelay>("mDelay")
        .Method<&ProtoManager::IsDisConnected>("IsDisConnected");
}

}
