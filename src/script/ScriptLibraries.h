#pragma once
#include <string>
#include <string_view>

struct lua_State;

namespace Orvane {

// What downloaded scripts get of the language: its basic functions, tables, texts, numbers and coroutines, time and
// date, `require` with `package.loaded`, and `debug.traceback`. Chunks are loaded as text only. Nothing here reaches
// files, programs or machine code; modules are found by what is added below.
class ScriptLibraries {
public:
    static void Open(lua_State* lua);                                                    // once for each interpreter
    static void AddModule(lua_State* lua, const char* name, int (*open)(lua_State*));    // `require` calls `open` once
    // `require` asks it for modules that aren't known: it gets a name, and gives a function and a text or nothing.
    static void AddLoader(lua_State* lua, int (*load)(lua_State*));
    // A script without the byte order mark that some editors write first: the interpreter doesn't know it.
    static std::string_view WithoutMark(std::string_view code);

    // Scripts reach files only in the folders of the package and of the client's data. Whatever is shown to them and
    // takes the path of a file or folder calls this first. Gives the path back, or throws.
    static const std::string& CheckPath(const std::string& path);
    // The same for what is only read or played. It may also lie among the sources of a game that is being made, or be an
    // address: "http://", "https://", or "file://" for a file in one of these folders. Gives what has to be opened.
    static std::string CheckSource(const std::string& pathOrUrl);
};

}
