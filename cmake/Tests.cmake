# One test program for each folder below tests/. Each test runs in a process of its own, since services, settings and the clock
# belong to the whole process: several in one fail one another. One alone: ./test -R core.VxData.TellsUpward
find_package(GTest REQUIRED)
include(GoogleTest)
precompile(testCommon <gtest/gtest.h> "\"support/Print.h\"")
target_include_directories(testCommon PRIVATE ${CMAKE_SOURCE_DIR}/tests)
target_link_libraries(testCommon PRIVATE GTest::gmock)
file(GLOB SUPPORT CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
add_library(testSupport OBJECT ${SUPPORT})       # whole in every test program
target_include_directories(testSupport PUBLIC ${CMAKE_SOURCE_DIR}/tests)
target_precompile_headers(testSupport REUSE_FROM testCommon)
target_link_libraries(testSupport PUBLIC client servers GTest::gmock)
file(GLOB GROUPS RELATIVE ${CMAKE_SOURCE_DIR}/tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*)
foreach(GROUP ${GROUPS})
    file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${GROUP}/*.cpp)
    if(SOURCES AND NOT GROUP STREQUAL "support")
        add_executable(${GROUP}Tests ${SOURCES})
        target_precompile_headers(${GROUP}Tests REUSE_FROM testCommon)
        target_link_libraries(${GROUP}Tests testSupport GTest::gtest_main)
        gtest_discover_tests(${GROUP}Tests TEST_PREFIX ${GROUP}. WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
            DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 300)
    endif()
endforeach()
add_test(NAME sample.Tables COMMAND sample/check.py sample src WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
