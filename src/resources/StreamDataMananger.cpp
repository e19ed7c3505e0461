/*
 * Loads config streams from disk and keeps them open in DataList under their file names. A name
 * that is there already is never loaded or replaced, so a stream keeps its state between calls.
 * The record getters only look into DataList and need a ParseStream before them; ParseAllStream
 * and the Lua calls open the file themselves.
 */
#include "resources/StreamDataMananger.h"

#include "base/Text.h"
#include "core/CommonHelper.h"

namespace Orvane {

std::optional<Bytes> StreamDataMananger::LoadConfig(const std::string& sFile, bool) {
    auto bytes = CommonHelper::ReadBytesFile(CommonHelper::PathCombine({"Res/Config/stream", sFile + ".bytes"}));
    // An empty file counts as a missing one, so no stream is opened on zero bytes.
    return bytes && !bytes->empty() ? bytes : std::nullopt;
}

std::optional<StreamDataMananger::Records> StreamDataMananger::ParseAllStream(const std::string& sFile,
                                                                              const std::string& sclassName) {
    // When loading fails, ParseStream adds nothing, and the look-up below then finds nothing to
    // return.
    if (!GetStreamCfgData(sFile)) ParseStream(sFile, sclassName, LoadConfig(sFile, true));
    return GetAllStream(sFile);
}

void StreamDataMananger::ParseStream(const std::string& sFile, const std::string& sclassName,
                                     const std::optional<Bytes>& bytes) {
    // The bytes are copied, as the stream owns its buffer and the caller keeps his.
    if (bytes && !GetStreamCfgData(sFile)) DataList.try_emplace(sFile, *bytes, sclassName);
}

// Opens the stream without a class name. One that was opened with a class stays as it is.
void StreamDataMananger::ParseStream(const std::string& sFile) {
    if (GetStreamCfgData(sFile)) return;
    auto bytes = LoadConfig(sFile, true);
    if (!bytes) throw std::runtime_error("there is no config stream " + sFile);
    DataList.try_emplace(sFile, *bytes);
}

std::optional<StreamDataMananger::Records> StreamDataMananger::GetAllStream(const std::string& sFile) {
    auto* stream = GetStreamCfgData(sFile);
    // No value means that the file isn't parsed, which differs from a parsed file without records.
    return stream ? std::optional(stream->GetAllConfig()) : std::nullopt;
}
std::optional<StreamDataMananger::Records> StreamDataMananger::GetLeftStream(const std::string& sFile) {
    auto* stream = GetStreamCfgData(sFile);
    return stream ? std::optional(stream->GetLeftConfig()) : std::nullopt;
}

std::shared_ptr<VxConfig> StreamDataMananger::GetStream(const std::string& sFile, const std::string& skey,
                                                        const std::string& subFilekey) {
    // A stream in a subfolder has its path as its name: "Item" with "Weapon" is looked up as
    // "Item/Weapon".
    auto* stream = GetStreamCfgData(subFilekey.empty() ? sFile : sFile + "/" + subFilekey);
    return stream ? stream->GetConfig(skey) : nullptr;
}

StreamCfgData* StreamDataMananger::GetStreamCfgData(const std::string& sFile) {
    auto found = DataList.find(sFile);
    // The pointer stays good while other files are added, as a std::map doesn't move its entries.
    return found == DataList.end() ? nullptr : &found->second;
}

bool StreamDataMananger::IsCacheOver(const std::string& sFile) {
    auto* stream = GetStreamCfgData(sFile);
    return stream && stream->IsCacheOver();
}

Value StreamDataMananger::GetLuaStream(const std::string& sFile, const std::string& skey) {
    if (sFile.empty() || skey.empty()) return {};
    ParseStream(sFile);
    // Needs no check for null: ParseStream has either left the stream in DataList or thrown.
    return GetStreamCfgData(sFile)->GetLuaConfig(skey);
}

void StreamDataMananger::GetLuaAllStream(const std::string& sFile) {
    if (!sFile.empty()) ParseStream(sFile);
}

}
