#pragma once

// What happens to the files that this process writes. The calls that change the disk are replaced in this program.
struct Disk {
    static int steps;      // writes, syncs and renames so far
    static int killAtStep; // the process dies in the middle of a write or before anything else; -1: it lives
    static bool isFull;    // only half of a write fits
};
