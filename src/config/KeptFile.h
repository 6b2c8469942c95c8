#pragma once

// Tells when to read a cached file again: `IsOld` is true for the first use, and for the first use after a restart of
// the game if newer files have arrived since.
class KeptFile {
public:
    bool IsOld();

private:
    int run_ = -1, fetched_ = -1;
};
