#include "save/SaveFile.h"

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <functional>
#include <random>
#include <set>

#include "ForeignFolder.h"
#include "Test.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"

namespace {

void WriteNow(SaveFile& file, const std::string& text) {
    file.Write([text] { return text; });
    FileWriter::Flush();
}

// A large save with this number. `NumberOf` reads the number: 0 if there is no save, and -1 if it is damaged.
std::string NumberedSave(int number) { return std::to_string(number) + std::string(200000, char('a' + number % 26)); }
int NumberOf(const std::string& save) {
    int number = save.empty() ? 0 : std::atoi(save.c_str());
    return save.empty() || save == NumberedSave(number) ? number : -1;
}

// Runs `run` in a process of its own. If there is an `untilKill`, the process is killed when that returns.
template <class F>
int InChild(F run, const std::function<void()>& untilKill = {}) {
    pid_t child = fork();
    if (child == 0) _exit(run());
    if (untilKill) {
        untilKill();
        kill(child, SIGKILL);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

}  // namespace

// Must be the first of these tests: child processes start their own writer thread, so this process must not have one
// yet.
TEST(SaveFile, KillingTheProgramNeverLosesAFinishedSave) {
    std::string path = TestFolder() + "/killed.save";
    auto* finished = static_cast<std::atomic<int>*>(
        mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    std::mt19937 chance(7);
    int kills = std::getenv("TEST_LONG") ? 1000 : 200;
    for (int i = 0; i < kills; ++i) {
        // The program first finishes up to two more saves. Then it is killed at a random moment of the next ten
        // milliseconds.
        int enough = *finished + int(chance() % 3);
        InChild(
            [&] {
                SaveFile file(path);
                for (int number = *finished + 1;; ++number) {
                    WriteNow(file, NumberedSave(number));
                    *finished = number;
                }
                return 0;
            },
            [&] {
                while (*finished < enough) usleep(100);
                usleep(chance() % 10000);
            });
        int last = *finished;
        int lost = InChild([&] {
            auto save = SaveFile(path).Read();
            int number = save ? NumberOf(*save) : -1;
            return number < last || number > last + 1;
        });
        ASSERT_EQ(lost, 0) << "after " << i << " kills, save " << last;
    }
    EXPECT_GT(*finished, kills / 20);
    InChild([&] { return !SaveFile(path).Read(); });
    EXPECT_LE(Files::List(TestFolder()).size(), 2) << "half-written files are left";
    std::cout << *finished << " saves finished between " << kills << " kills\n";
}

TEST(SaveFile, ADamagedSaveIsKeptAndThePreviousOneIsRead) {
    SaveFile file(TestFolder() + "/damaged.save");
    EXPECT_EQ(*file.Read(), "");
    WriteNow(file, "first");
    WriteNow(file, "second");
    EXPECT_EQ(*file.Read(), "second");

    ExpectError("kept as");
    for (bool cutOff : {true, false}) {
        WriteNow(file, "third");
        WriteNow(file, "fourth");
        std::string bytes = *Files::Read(file.Path());
        if (cutOff) bytes.resize(bytes.size() / 2);
        else bytes[bytes.size() - 3] ^= 1;
        ASSERT_TRUE(Files::WriteWhole(file.Path(), bytes));
        EXPECT_EQ(*file.Read(), "third");
        EXPECT_FALSE(Files::Exists(file.Path()));
    }
    std::size_t aside = 0;
    for (const std::string& name : Files::List(TestFolder())) aside += name.find("damaged.save.damaged-") == 0;
    EXPECT_EQ(aside, 2);
}

// The save must survive even if the player starts a new game and only then corrects the access rights, or copies a
// backup into the folder while the game runs.
TEST(SaveFile, ASaveThatCannotBeRenamedIsNeverOverwritten) {
    const std::string folder = TestFolder() + "/foreign";
    ASSERT_TRUE(Files::MakeFolder(folder));
    SaveFile file(folder + "/player.save");
    WriteNow(file, "his first");
    WriteNow(file, "his last");
    ExpectError("can't");
    {
        ForeignFolder foreign(folder);
        EXPECT_NE(file.Read().Error(), "") << "an unreadable save must not look like no save";
        WriteNow(file, "a new game");
        EXPECT_NE(FileWriter::Trouble(file.Path()), "");
    }
    WriteNow(file, "a new game");
    ASSERT_TRUE(Files::WriteWhole(file.Path(), SaveFile::Seal("of a backup")));
    for (const char* text : {"new", "newer", "newest"}) WriteNow(file, text);
    EXPECT_EQ(*file.Read(), "newest");
    EXPECT_EQ(FileWriter::Trouble(file.Path()), "");
    std::set<std::string> kept;
    for (const std::string& name : Files::List(folder))
        if (name.find("damaged-") != name.npos) kept.insert(*SaveFile::Open(*Files::Read(folder + "/" + name)));
    EXPECT_EQ(kept, (std::set<std::string>{"his first", "his last", "of a backup"}));
}

TEST(SaveFile, ASaveIsEncryptedAndReproducible) {
    std::string sealed = SaveFile::Seal("gold:500");
    EXPECT_EQ(sealed.find("gold"), sealed.npos);
    EXPECT_EQ(sealed, SaveFile::Seal("gold:500"));
    EXPECT_EQ(*SaveFile::Open(sealed), "gold:500");
}
