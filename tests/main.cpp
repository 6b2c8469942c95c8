// Runs all test suites, or those named, several at once and each in its own process. Ends with the failed tests and
// "N passed, N failed".
// With options of the test library, such as --gtest_filter, runs tests of one suite in this process.
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <mutex>
#include <sstream>
#include <thread>

#include "Test.h"
#include "engine/base/Dates.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"

namespace {

struct Expectation {
    std::string part;
    bool required, met;
};
std::mutex expectationMutex;
std::vector<Expectation> expectations;
std::vector<std::string> surprises;

void HearLog(Log::Level level, std::string_view source, std::string_view text) {
    if (level != Log::Level::Error) return;
    std::lock_guard lock(expectationMutex);
    std::string line = std::string(source) + ": " + std::string(text);
    for (Expectation& e : expectations)
        if (line.find(e.part) != line.npos) {
            e.met = true;
            return;
        }
    surprises.push_back(line);
}

std::string testFolder;

class ErrorWatch : public testing::EmptyTestEventListener {
    // Suites don't have to reset the game's static state, so two of them can't share a process.
    void OnTestProgramStart(const testing::UnitTest& all) override {
        if (all.test_suite_to_run_count() < 2) return;
        std::cout << "These tests are of several suites, and each suite needs a process of its own.\n"
                     "Name the suites instead, as in: tests Robots Arenas\n"
                  << std::flush;
        std::filesystem::remove_all(testFolder);
        std::_Exit(2);
    }
    void OnTestStart(const testing::TestInfo&) override {
        std::lock_guard lock(expectationMutex);
        expectations.clear(), surprises.clear();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        std::vector<std::string> lines;
        {
            std::lock_guard lock(expectationMutex);
            lines.swap(surprises);
            for (Expectation& e : expectations)
                if (e.required && !e.met) lines.push_back("this error was announced and never came: " + e.part);
        }
        for (auto& line : lines) ADD_FAILURE() << "logged error: " << line;
    }
};

int RunHere() {
    testFolder = (std::filesystem::temp_directory_path() / "game-tests-XXXXXX").string();
    if (!mkdtemp(testFolder.data())) return 1;  // always a new folder, even if a killed run has left its own
    // Deletes the folder when the program exits, because settings are still written late.
    std::atexit([] {
        std::error_code ignored;
        std::filesystem::remove_all(testFolder, ignored);
    });
    setenv("XDG_DATA_HOME", testFolder.c_str(), 1);
    setenv("XDG_CONFIG_HOME", testFolder.c_str(), 1);
    setenv("XDG_CACHE_HOME", testFolder.c_str(), 1);
    for (const char* bus : {"DBUS_SESSION_BUS_ADDRESS", "DBUS_SYSTEM_BUS_ADDRESS"})
        setenv(bus, "unix:path=/nowhere", 1);  // so that no test shows notifications on this machine's desktop
    // Sets the tests' clock to noon, so that midnight doesn't fall into a test by chance.
    const DateTime now = DateTime::Now();
    DateTime::MoveNowForTests(now.Date() + TimeSpan::FromHours(12) - now);
    Log::SetListener(HearLog);
    Log::SetConsoleLevel(Log::Level::Error);
    testing::UnitTest::GetInstance()->listeners().Append(new ErrorWatch);
    int result = RUN_ALL_TESTS();
    engine::Reset();
    Log::SetListener({});
    return result;
}

struct SuiteRun {
    std::string name;
    int tests = 0, failed = 0;
    double seconds = 0;
    std::string output;
};

int Count(const std::string& text, const std::string& word) {
    int count = 0;
    for (std::size_t at = 0; (at = text.find(word, at)) != text.npos; at += word.size()) ++count;
    return count;
}

void RunSuite(const std::string& program, SuiteRun& run) {
    auto start = std::chrono::steady_clock::now();
    // Stops a suite that hangs, after 280 seconds of processor time or 20 minutes in total. The long tests get more.
    const char* limit = std::getenv("TEST_LONG") ? "ulimit -t 3600; timeout 14400" : "ulimit -t 280; timeout 1200";
    std::string command =
        std::string(limit) + " '" + program + "' '--gtest_filter=" + run.name + ".*' --gtest_brief=0 2>&1";
    std::FILE* pipe = popen(command.c_str(), "r");
    char buffer[4096];
    while (std::size_t size = pipe ? std::fread(buffer, 1, sizeof buffer, pipe) : 0) run.output.append(buffer, size);
    int status = pipe ? pclose(pipe) : 1;
    int passed = Count(run.output, "\n[       OK ] ");
    run.failed = status == 0 ? 0 : std::max(1, run.tests - passed);
    run.seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// What the failed tests of a suite have printed. Includes a test that never ended, because it has crashed or was
// stopped.
std::string FailuresIn(const std::string& output) {
    std::string failures, test;
    std::istringstream lines(output);
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with("[ RUN ")) test = line + '\n';
        else if (!test.empty()) test += line + '\n';
        if (line.starts_with("[  FAILED  ]")) failures += test;
        if (line.starts_with("[  FAILED  ]") || line.starts_with("[       OK ]")) test.clear();
    }
    return failures + test;
}

// Moves the suites that took longest in the last complete run to the front, so that no long suite runs alone at the
// end.
void OrderByLastTime(const std::string& file, std::vector<SuiteRun>& runs) {
    std::map<std::string, double> last;
    std::ifstream known(file);
    for (std::string name; known >> name;) known >> last[name];
    std::ranges::stable_sort(runs, std::greater(), [&](const SuiteRun& run) { return last[run.name]; });
}
void KeepTimes(const std::string& file, const std::vector<SuiteRun>& runs) {
    std::ofstream times(file);
    for (const SuiteRun& run : runs) times << run.name << ' ' << run.seconds << '\n';
}

int RunSuites(const std::string& program, const std::vector<std::string>& names) {
    std::vector<SuiteRun> runs;
    auto& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        std::string name = all.GetTestSuite(i)->name();
        if (names.empty() || std::ranges::count(names, name))
            runs.push_back({name, all.GetTestSuite(i)->total_test_count()});
    }
    for (const std::string& name : names)
        if (std::ranges::count(runs, name, &SuiteRun::name) == 0)
            return std::cout << "no such suite: " << name << '\n', 1;
    OrderByLastTime(program + ".times", runs);
    std::size_t next = 0;
    std::mutex mutex;
    std::vector<std::thread> workers;
    const char* jobs = std::getenv("JOBS");
    unsigned count = std::max(1u, jobs ? unsigned(std::atoi(jobs)) : std::thread::hardware_concurrency());
    for (unsigned i = 0; i < count; ++i)
        workers.emplace_back([&] {
            for (;;) {
                std::unique_lock lock(mutex);
                if (next == runs.size()) return;
                SuiteRun& run = runs[next++];
                lock.unlock();
                RunSuite(program, run);
                lock.lock();
                std::cout << (run.failed ? "FAILED " : "ok     ") << run.name << " (" << run.tests << " tests, "
                          << int(run.seconds * 1000) << " ms)" << std::endl;
                if (run.failed) std::cout << run.output << std::endl;
            }
        });
    for (auto& worker : workers) worker.join();
    if (names.empty()) KeepTimes(program + ".times", runs);
    int passed = 0, failed = 0;
    for (SuiteRun& run : runs) passed += run.tests - run.failed, failed += run.failed;
    for (const SuiteRun& run : runs)
        if (run.failed) std::cout << "\nFAILED " << run.name << '\n' << FailuresIn(run.output);
    std::cout << passed << " passed, " << failed << " failed" << std::endl;
    return failed ? 1 : 0;
}

}  // namespace

void ExpectError(std::string_view part) {
    std::lock_guard lock(expectationMutex);
    expectations.push_back({std::string(part), true, false});
}
void AllowErrors(std::string_view part) {
    std::lock_guard lock(expectationMutex);
    expectations.push_back({std::string(part), false, false});
}
const std::string& TestFolder() { return testFolder; }

int main(int argc, char** argv) {
    std::vector<std::string> suites(argv + 1, argv + argc);
    bool here = !suites.empty() && suites[0].starts_with('-');
    testing::InitGoogleTest(&argc, argv);
    return here ? RunHere() : RunSuites(std::filesystem::read_symlink("/proc/self/exe").string(), suites);
}
