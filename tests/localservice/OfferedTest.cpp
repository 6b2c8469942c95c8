#include "Test.h"
#include "engine/base/Files.h"
#include "localservice/ServiceRoutes.h"

TEST(OfferedNews, IsOnlySentIfTheGameLacksItsCurrentVersion) {
    ASSERT_TRUE(Files::WriteWhole(TestFolder() + "/news.json", R"({"newsFeeds": [
        {"feedId": "1", "feedVersion": "1"}, {"feedId": "2", "feedVersion": "2"}, {"feedId": "3", "feedVersion": "1"}]})"));
    const Json told =
        *Json::Parse(localservice::News(TestFolder(), R"({"newsFeedsOnDevice": {"1": "1", "2": "1", "4": "1"}})"));
    std::string ids;
    for (const Json& feed : told["newsFeeds"].Items()) ids += feed["feedId"].Text();
    EXPECT_EQ(ids, "23") << "the game has the first one already";
    EXPECT_EQ(told["deletedNewsFeed"].Print(), "[4]");
}
