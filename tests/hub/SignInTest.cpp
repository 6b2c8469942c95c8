#include "Test.h"
#include "hub/QV_SignIn.h"

namespace {

using Provider = QV_SignIn::Provider;

struct Platform : QV_SignIn::SignInProvider {
    bool IsProviderAvailable() const override { return true; }
    void Login(Callback<const QV_SignIn::LogInResult&> answer) override {
        QV_SignIn::LogInResult result;
        result.userInfo.userId = "ana";
        answer(result);
    }
    void Logout(Callback<const QV_SignIn::LogOutResult&> answer) override { answer({}); }
    void IsLoginValid(Callback<const QV_SignIn::LoginValidationResult&> answer) override { answer({}); }
};

TEST(SignIn, FailsIfNoPlatformIsRegisteredForTheProvider) {
    QV_SignIn::LogInResult in;
    QV_SignIn::LogOutResult out;
    auto ask = [&] {
        QV_SignIn::Login(Provider::Apple, [&](const QV_SignIn::LogInResult& result) { in = result; });
        QV_SignIn::Logout(Provider::Apple, [&](const QV_SignIn::LogOutResult& result) { out = result; });
    };
    ask();
    EXPECT_EQ(in.errorMsg, "SignIn Provide Apple not supported");
    EXPECT_EQ(out.errorMsg, in.errorMsg);
    EXPECT_FALSE(in.IsLoginValid());
    EXPECT_FALSE(QV_SignIn::IsProviderAvailable(Provider::Apple));

    Platform platform;
    QV_SignIn::Register(Provider::Apple, &platform);
    ask();
    EXPECT_TRUE(in.IsLoginValid() && !out.IsError() && QV_SignIn::IsProviderAvailable(Provider::Apple));
    EXPECT_EQ(in.userInfo.userId, "ana");
    QV_SignIn::Register(Provider::Apple, nullptr);
    EXPECT_FALSE(QV_SignIn::IsProviderAvailable(Provider::Apple));
}

}  // namespace
