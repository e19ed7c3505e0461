#pragma once
// Lua in C++, whose errors are exceptions. Not by lua.hpp: that declares the functions with C names, which since Debian 13
// only Lua in C has.
#include <lua5.4/lauxlib.h>
#include <lua5.4/lua.h>
#include <lua5.4/lualib.h>
