#pragma once

// What happens to the files that this process writes. This program replaces the calls that change the disk.
struct Disk {
    static int steps;      // writes, syncs and renames so far
    static int killAtStep; // the process dies in the middle of this write, or before any other step; -1: it lives
    static bool isFull;    // only half of a write fits
};
