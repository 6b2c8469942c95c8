#pragma once

// For what is read once and kept, though the game may start over inside the program: asked before each use, it says
// when to read (again), which is at the first use and at the first of a later run if the service has sent newer files.
class KeptFile {
public:
    bool IsOld();

private:
    int run_ = -1, fetched_ = -1;
};
