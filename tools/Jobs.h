#pragma once
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <vector>

// Plays the fights in several processes, because each process can only have one at a time. `play(number)` must return a
// plain struct without pointers. The reports come in any order.
template <class Report, class F>
std::vector<Report> PlayInJobs(int fights, int jobs, F play) {
    std::vector<int> pipes;
    for (int job = 0; job < jobs; ++job) {
        int ends[2];
        if (pipe(ends)) std::abort();
        if (fork() == 0) {
            for (int i = job; i < fights; i += jobs) {
                Report report = play(i);
                if (write(ends[1], &report, sizeof(report)) != sizeof(report)) _exit(1);
            }
            std::fflush(stdout);
            _exit(0);
        }
        close(ends[1]);
        pipes.push_back(ends[0]);
    }
    std::vector<Report> reports;
    for (int from : pipes) {
        Report report;
        std::size_t have = 0;
        for (ssize_t got; (got = read(from, reinterpret_cast<char*>(&report) + have, sizeof(report) - have)) > 0;)
            if ((have += std::size_t(got)) == sizeof(report)) reports.push_back(report), have = 0;
        close(from);
    }
    while (wait(nullptr) > 0) {
    }
    return reports;
}
