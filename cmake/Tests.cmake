# One test program for each folder below tests/; each test runs in a process of its own.
find_package(GTest REQUIRED)
include(GoogleTest)
file(GLOB SUPPORT CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
add_library(testSupport OBJECT ${SUPPORT})       # whole in every test program
target_include_directories(testSupport PUBLIC ${CMAKE_SOURCE_DIR}/tests)
target_link_libraries(testSupport PUBLIC client servers GTest::gmock)
file(GLOB GROUPS RELATIVE ${CMAKE_SOURCE_DIR}/tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*)
foreach(GROUP ${GROUPS})
    file(GLOB_RECURSE SOURCES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${GROUP}/*.cpp)
    if(SOURCES AND NOT GROUP STREQUAL "support")
        add_executable(${GROUP}Tests ${SOURCES})
        target_link_libraries(${GROUP}Tests testSupport GTest::gtest_main)
        gtest_discover_tests(${GROUP}Tests TEST_PREFIX ${GROUP}. WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
            DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 120)
    endif()
endforeach()
