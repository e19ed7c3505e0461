# What most files include is compiled once. That adds speed, never meaning: every file includes all that it uses, and
# -DCMAKE_DISABLE_PRECOMPILE_HEADERS=ON builds without. A header that changes often has no place here: everything is
# compiled again with it.
set(PRECOMPILED <algorithm> <array> <atomic> <cmath> <cstdint> <cstring> <deque> <filesystem> <functional> <map> <memory>
    <mutex> <optional> <span> <stdexcept> <string> <string_view> <unordered_map> <unordered_set> <utility> <vector>)
foreach(HEADER base/Delegate base/Make base/Task base/Text base/Value base/Vector core/VxEvent)
    list(APPEND PRECOMPILED "\"${HEADER}.h\"")
endforeach()

# CMake would also name the header by its full path, and the cache would miss in every other folder.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include-pch <PCH_FILE>)
set(CMAKE_PCH_PROLOGUE "")      # else it hides the warnings of our own headers

# The system's updates bring headers that bear older dates than the build, and the compiler refuses what was precompiled
# from the ones before. So it is compiled again when a package's list of files, which each update writes anew, is newer.
file(GLOB PACKAGES CONFIGURE_DEPENDS /var/lib/dpkg/info/*-dev*.list)

# Makes a target whose precompiled headers others reuse. They only work in the folder that they were made in, so they
# aren't cached. To the cache the empty .sum stands for them: it compares each header in them anyway.
function(precompile NAME)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${NAME}.cpp CONTENT "")
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/CMakeFiles/${NAME}.dir/cmake_pch.hxx.pch.sum CONTENT "")
    add_library(${NAME} OBJECT ${CMAKE_BINARY_DIR}/${NAME}.cpp)
    set_target_properties(${NAME} PROPERTIES CXX_COMPILER_LAUNCHER "")
    target_link_libraries(${NAME} PRIVATE ${ENGINE_LIBRARIES})
    target_precompile_headers(${NAME} PRIVATE ${PRECOMPILED} ${ARGN})
    set_source_files_properties(${CMAKE_BINARY_DIR}/CMakeFiles/${NAME}.dir/cmake_pch.hxx.cxx
        PROPERTIES OBJECT_DEPENDS "${PACKAGES}")
endfunction()
precompile(common)
