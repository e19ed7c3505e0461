// pack SOURCES OUTPUT: turns a folder of readable sources into bundles and makes sure that all of them load.
#include <cstdio>
#include <exception>

#include "engine/Packer.h"
#include "flow/ClientTypes.h"

int main(int count, char** words) {
    if (count != 3) {
        fprintf(stderr, "pack SOURCES OUTPUT\n");
        return 2;
    }
    try {
        Orvane::AddClientTypes();
        Orvane::Packer packer(words[1], words[2]);
        packer.WriteBundles();
        if (packer.CheckBundles()) return 0;
        fprintf(stderr, "Mend the sources named above and pack again.\n");
    } catch (const std::exception& error) {
        fprintf(stderr, "%s\n", error.what());
    }
    return 1;
}
