// Usage: server SOURCES PACKAGE. Runs the servers of the sample game until the input ends, and writes their addresses
// into the package.
#include <cstdio>
#include <exception>

#include "server/SampleServers.h"

int main(int count, char** words) {
    if (count != 3) {
        fprintf(stderr, "server SOURCES PACKAGE\n");
        return 2;
    }
    try {
        Orvane::SampleServers servers(words[1], words[2]);
        printf("The servers listen on 127.0.0.1: web %d, login %d, game %d.\n", servers.web.port(),
               servers.login.port(), servers.logic.port());
        fflush(stdout);
        while (getchar() != EOF) {}
        return 0;
    } catch (const std::exception& error) {
        fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
