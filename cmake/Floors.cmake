cmake_minimum_required(VERSION 3.25)
# The floors of src/, from the ground up: a file includes only files of its own folder and of those before it in this list.
# The build runs this script whenever a source has changed, and fails on any other include.
set(FLOORS base engine/system engine/objects engine/drawing engine/motion engine/physics engine/widgets engine/sound
    engine/bundles core context resources platform net script data hud components effects entities scene pack flow scriptapi
    app)
# Direct calls that are easier to follow upwards than around.
set(EXCEPTIONS
    "context/EventDispatcher.cpp: #include \"script/LuaManager.h\""
    "engine/drawing/Graphics.cpp: #include \"engine/widgets/Layout.h\""
    "engine/drawing/ShaderReader.cpp: #include \"engine/bundles/Bundle.h\""
    "engine/motion/AnimationClip.cpp: #include \"engine/bundles/Bundle.h\""
    "engine/objects/Frame.cpp: #include \"engine/sound/AudioMixer.h\""
    "engine/objects/Frame.cpp: #include \"engine/widgets/Gui.h\""
    "net/ProtoManager.cpp: #include \"script/LuaManager.h\""
    "scene/SceneManagerEntities.cpp: #include \"flow/FlowManager.h\"")
set(BELOW "")
foreach(FLOOR ${FLOORS})
    list(APPEND BELOW ${FLOOR})
    list(JOIN BELOW "|" KNOWN)
    file(GLOB_RECURSE FILES RELATIVE ${SOURCES} ${SOURCES}/${FLOOR}/*.h ${SOURCES}/${FLOOR}/*.cpp)
    foreach(FILE ${FILES})
        file(STRINGS ${SOURCES}/${FILE} INCLUDES REGEX "^#include \"")
        list(FILTER INCLUDES EXCLUDE REGEX "\"(${KNOWN})/")
        foreach(INCLUDE ${INCLUDES})
            if(NOT "${FILE}: ${INCLUDE}" IN_LIST EXCEPTIONS)
                message(SEND_ERROR "  src/${FILE}: ${INCLUDE}\n  runs upwards: a file of ${FLOOR} includes only files of "
                    "that folder and of those before it in the table of ARCHITECTURE.md.")
            endif()
        endforeach()
    endforeach()
endforeach()
