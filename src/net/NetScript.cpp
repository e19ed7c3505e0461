#include "net/NetScript.h"

#include "net/ByteBuf.h"
#include "script/ScriptState.h"

namespace Orvane {

void RegisterNetForScripts() {
    Class<ByteBuf>("Orvane.Core.ByteBuf")
        .Constructor<int32_t>()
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
}

}
