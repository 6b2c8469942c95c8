#include "localservice/ServiceStore.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

#include "Test.h"
#include "engine/base/Files.h"

TEST(ServiceStore, KillingTheProgramLosesNoConfirmedChange) {
    std::string file = TestFolder() + "/store.jsonl";
    int line[2];
    ASSERT_EQ(pipe(line), 0);
    pid_t child = fork();
    if (child == 0) {
        ServiceStore store(file);
        for (int i = 0;; ++i) {
            store.Put("a/" + std::to_string(i), i);
            store.Put("sum", store.Get("sum").Int() + i);  // must be saved together with the entry above, or not at all
            store.Commit();
            if (write(line[1], &i, sizeof i) != sizeof i) _exit(1);
        }
    }
    int confirmed = -1;
    while (confirmed < 2000 && read(line[0], &confirmed, sizeof confirmed) == sizeof confirmed) {
    }
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);

    ServiceStore store(file);
    int count = int(store.Below("a/").size()), sum = 0;
    EXPECT_GT(count, confirmed);
    for (int i = 0; i < count; ++i) sum += store.Get("a/" + std::to_string(i)).Int(-1);
    EXPECT_EQ(store.Get("sum").Int(), sum);
}

TEST(ServiceStore, AnIncompleteLineIsIgnored) {
    std::string file = TestFolder() + "/cut.jsonl";
    ASSERT_TRUE(Files::WriteWhole(file, "{\"a\":1,\"b\":2}\n{\"a\":null}\n{\"b\":3"));
    ServiceStore store(file);
    EXPECT_FALSE(store.Find("a"));
    EXPECT_EQ(store.Get("b").Int(), 2);
    store.Put("b", 9);
    store.Discard();
    EXPECT_EQ(store.Get("b").Int(), 2);
}

TEST(ServiceStore, ADamagedFileIsKeptAndReportedOnce) {
    const std::string file = TestFolder() + "/damaged.jsonl";
    {
        ServiceStore store(file);
        for (int i = 0; i < 100; ++i) store.Put("a/" + std::to_string(i), i);
        store.Commit();
    }
    const std::string first = *Files::Read(file), halfOfFirst = first.substr(0, first.size() / 2);
    EXPECT_EQ(ServiceStore(file).Damaged(), "");
    const std::string whole = *Files::Read(file), half = whole.substr(0, whole.size() / 2);
    ExpectError("is damaged");
    for (const std::string& left : {halfOfFirst, half, half + std::string(half.size(), '\0'),
                                    std::string(whole.size(), '\0'), "rubbish\n" + whole}) {
        ASSERT_TRUE(Files::WriteWhole(file, left));
        const std::string kept = ServiceStore(file).Damaged();
        EXPECT_EQ(Files::Read(kept).Or("nothing"), left);
        EXPECT_EQ(ServiceStore(file).Damaged(), "") << "must be reported only once";
    }
}

// Files can't grow beyond a few bytes while this object exists, as on a full disk.
class FullDiskHere {
public:
    FullDiskHere() {
        getrlimit(RLIMIT_FSIZE, &usual_);
        const rlimit full{10, usual_.rlim_max};
        signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDiskHere() { setrlimit(RLIMIT_FSIZE, &usual_); }

private:
    rlimit usual_{};
};

TEST(ServiceStore, StartsWithAFullDiskLoseNothing) {
    const std::string file = TestFolder() + "/survives.jsonl", whole = "{\"a\":1}\n{\"b\":2}\n";
    for (const std::string& left : {whole, whole + "{\"c\":", "rubbish\n" + whole}) {
        SCOPED_TRACE(left);
        ASSERT_TRUE(Files::WriteWhole(file, left));
        for (int starts = 0; starts < 3; ++starts) {
            const FullDiskHere full;
            ServiceStore store(file);
            EXPECT_EQ(store.Get("a").Int() + store.Get("b").Int(), 3);
            store.Put("c", 3);
            EXPECT_ANY_THROW(store.Commit());
        }
        if (left.starts_with("rubbish")) ExpectError("is damaged");
        ServiceStore store(file);
        EXPECT_EQ(store.Get("a").Int() + store.Get("b").Int(), 3);
        EXPECT_EQ(store.Damaged().empty(), !left.starts_with("rubbish"));
    }
}

TEST(ServiceStore, FailedStartsMakeOnlyOneCopyOfADamagedFile) {
    const std::string file = TestFolder() + "/copies.jsonl", damaged = "rubbish\n{\"a\":1}\n";
    ASSERT_TRUE(Files::WriteWhole(file, damaged));
    // An older version left a copy at each start that was killed, and every version a file that it was writing.
    for (const char* left : {".damaged-1", ".damaged-2", ".damaged-4", ".77-1.new"})
        ASSERT_TRUE(Files::WriteWhole(file + left, damaged));
    for (int starts = 0; starts < 3; ++starts) {
        const FullDiskHere full;
        EXPECT_EQ(ServiceStore(file).Get("a").Int(), 1);
        EXPECT_EQ(Files::PlacesBeside(file, "damaged").size(), 3u);
    }
    EXPECT_FALSE(Files::Exists(file + ".77-1.new")) << "it could fill the disk";
    ExpectError("is damaged");
    const std::string kept = ServiceStore(file).Damaged();
    EXPECT_EQ(Files::PlacesBeside(file, "damaged"), std::vector{kept});
    EXPECT_EQ(Files::Read(kept).Or({}), damaged);
}

TEST(ServiceStore, OfManyDamagedFilesTheFullestAndTheNewestAreKept) {
    const std::string file = TestFolder() + "/often.jsonl";
    ExpectError("is damaged");
    std::string newest;
    for (int i = 0; i < 12; ++i) {
        const std::string rubbish(std::size_t(500 + i), '\0');
        ASSERT_TRUE(Files::WriteWhole(file, i == 3 ? "{\"progress\":1}\n" + rubbish : rubbish));
        newest = ServiceStore(file).Damaged();
    }
    const std::vector<std::string> kept = Files::PlacesBeside(file, "damaged");
    EXPECT_LE(kept.size(), 5u);
    EXPECT_EQ(std::ranges::count(kept, newest), 1);
    EXPECT_TRUE(std::ranges::any_of(
        kept, [](auto& place) { return Files::Read(place).Or({}).find("progress") != std::string::npos; }));
}

TEST(ServiceStore, APostponedChangeIsWrittenOnceTheDiskHasRoom) {
    const std::string file = TestFolder() + "/full.jsonl";
    {
        ServiceStore store(file);
        store.Put("old", 1);
        store.CommitOrPostpone();
    }
    {
        ServiceStore store(file);
        EXPECT_EQ(store.Get("old").Int(), 1) << "a new file must be written at once";
        {
            const FullDiskHere full;
            store.Put("postponed", 2);
            store.CommitOrPostpone();
            store.Put("refused", 3);
            EXPECT_ANY_THROW(store.Commit());
        }
        EXPECT_EQ(store.Get("postponed").Int(), 2);
        EXPECT_FALSE(store.Find("refused"));
        store.Put("new", 4);
        store.Commit();
    }
    ServiceStore store(file);
    EXPECT_EQ(store.Get("old").Int() + store.Get("postponed").Int() + store.Get("new").Int(), 7);
}
