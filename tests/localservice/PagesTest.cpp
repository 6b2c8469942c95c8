// Tests the web pages that the game's service shows in the player's browser.
#include "engine/net/Http.h"
#include "online/BackendFixture.h"
#include "online/records/PageCalls.h"

using Pages = BackendFixture;

TEST_F(Pages, APagesAddressOnlyOpensThatPage) {
    NewUser("ana");
    EXPECT_TRUE(Asked(OpenServicePage{"others"}).IsRefused());
    auto address = Asked(OpenServicePage{"follow"});
    ASSERT_TRUE(address) << address.Error().Message();
    std::string key = service->Address().substr(service->Address().rfind('/'));
    EXPECT_EQ(address->find(key), std::string::npos) << "browsers remember addresses, so they must not contain the key";
    EXPECT_EQ(Http::SendAndWait({.url = *address}).status, 200);
    EXPECT_EQ(Http::SendAndWait({.url = *address + "0"}).status, 404);
    EXPECT_FALSE(*Asked(IsFollowing{})) << "he has only looked at the page";

    HttpRequest follow = HttpRequest::PostForm(*address, {{"follow", "1"}});
    HttpRequest fromElsewhere = follow;
    fromElsewhere.headers.emplace_back("Origin", "http://a-page.example");
    EXPECT_EQ(Http::SendAndWait(fromElsewhere).status, 403);
    EXPECT_FALSE(*Asked(IsFollowing{}));
    EXPECT_EQ(Http::SendAndWait(follow).status, 200);
    EXPECT_TRUE(*Asked(IsFollowing{}));
}
