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

foreach(NAME lua5.4-c++ lua5.4-lpeg flatbuffers sqlite3 libarchive liblzma openssl)
    find_library_of(CLIENT_LIBRARIES ${NAME})
endforeach()
