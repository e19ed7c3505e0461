find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

function(find_library_of VARIABLE NAME)
    pkg_check_modules(${NAME} REQUIRED IMPORTED_TARGET ${NAME})
    set(${VARIABLE} ${${VARIABLE}} PkgConfig::${NAME} PARENT_SCOPE)
endfunction()

foreach(NAME sdl2 epoxy egl freetype2 libpng libturbojpeg libavcodec libavformat libavutil libswscale libswresample
             openal sndfile libcurl libzstd libpcre2-8 libpcre2-16 pugixml bullet imgui stb)
    find_library_of(ENGINE_LIBRARIES ${NAME})
endforeach()
list(APPEND ENGINE_LIBRARIES Recast Detour DetourCrowd Threads::Threads)

foreach(NAME lua5.4-c++ flatbuffers sqlite3 libarchive liblzma openssl)
    find_library_of(CLIENT_LIBRARIES ${NAME})
endforeach()

# LPeg calls Lua's functions by C names, but since Debian 13 Lua in C++ has C++ names. So a copy of LPeg is linked that calls
# them by the names they have. It is made each time the build is set up, and keeps its date (-p): otherwise all programs
# would be linked again.
find_library(LUA lua5.4-c++ REQUIRED)
find_library(LPEG liblua5.4-lpeg.a REQUIRED)
execute_process(COMMAND_ERROR_IS_FATAL ANY WORKING_DIRECTORY ${CMAKE_BINARY_DIR} COMMAND bash -euo pipefail -c [[
    nm -Dj --defined-only --without-symbol-versions "$0" >lua.names
    c++filt <lua.names | cut -d'(' -f1 | paste -d' ' - lua.names >lpeg.names
    objcopy -p --redefine-syms=lpeg.names "$1" liblpeg.a]] ${LUA} ${LPEG})
# The tests' shared library can only hold LPeg's code, which isn't made for one, if its symbols are hidden.
list(APPEND CLIENT_LIBRARIES ${CMAKE_BINARY_DIR}/liblpeg.a -Wl,--exclude-libs,liblpeg.a)
