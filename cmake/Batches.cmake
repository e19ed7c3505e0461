# The players' program compiles several sources of a folder as one, which takes a third less time: they share headers
# and templates. With the tests each is compiled by itself, so that a missing include is found.
option(BATCHES "Compile several sources as one when no tests are built" ON)
set(BATCH_SIZE 16)

# Replaces the sources in the list by files that include them. Those with definitions of their own stay.
function(batch LIST)
    if(TESTS OR NOT BATCHES)
        return()
    endif()
    set(RESULT "")
    set(SOURCES ${${LIST}})
    list(REVERSE SOURCES)       # src/scriptapi takes longest and would be the last to end
    foreach(SOURCE ${SOURCES})
        get_source_file_property(DEFINITIONS ${SOURCE} COMPILE_DEFINITIONS)
        if(DEFINITIONS)
            list(APPEND RESULT ${SOURCE})
            continue()
        endif()
        # Includes by the place below src/ are the same in every checkout, so the cache hits there, too.
        cmake_path(RELATIVE_PATH SOURCE BASE_DIRECTORY ${CMAKE_SOURCE_DIR}/src)
        cmake_path(GET SOURCE PARENT_PATH FOLDER)
        if(NOT FOLDER STREQUAL LAST_FOLDER OR COUNT EQUAL BATCH_SIZE)
            set(LAST_FOLDER ${FOLDER})
            set(COUNT 0)
            set(BATCH ${CMAKE_BINARY_DIR}/batches/${SOURCE})    # has the name of its first source
            list(APPEND RESULT ${BATCH})
        endif()
        string(APPEND ${BATCH} "#include \"${SOURCE}\"\n")
        math(EXPR COUNT "${COUNT} + 1")
    endforeach()
    foreach(BATCH ${RESULT})
        if(DEFINED ${BATCH})        # written once: a file that stays the same keeps its date, and isn't compiled again
            file(CONFIGURE OUTPUT ${BATCH} CONTENT "${${BATCH}}")
        endif()
    endforeach()
    set(${LIST} ${RESULT} PARENT_SCOPE)
endfunction()
