// pack SOURCES OUTPUT: turns a folder of readable sources into the package of a game and makes sure that all of it
// loads.
#include <cstdio>
#include <exception>

#include "pack/PackageWriter.h"
#include "scriptapi/ClientTypes.h"

int main(int count, char** words) {
    if (count != 3) {
        fprintf(stderr, "pack SOURCES OUTPUT\n");
        return 2;
    }
    try {
        Orvane::AddClientTypes();
        if (Orvane::PackageWriter(words[1], words[2]).Write()) return 0;
        fprintf(stderr, "Mend the sources named above and pack again.\n");
    } catch (const std::exception& error) { fprintf(stderr, "%s\n", error.what()); }
    return 1;
}
