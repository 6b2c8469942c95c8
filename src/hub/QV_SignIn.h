#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"

// Accounts of the platform on which the game runs. A desktop has none. Without a provider, each request fails at once.
class QV_SignIn {
public:
    MEMBER_ENUM(Provider, Apple)
    MEMBER_ENUM(UserCredentialState, Authorized, Revoked, NotFound)

    struct UserInfo {
        MEMBER_ENUM(UserDetectionStatus, LikelyReal, Unknown, Unsupported)
        std::string userId, email, displayName, idToken, error;
        UserDetectionStatus userDetectionStatus = UserDetectionStatus::LikelyReal;
        FIELDS(userId, email, displayName, idToken, error, userDetectionStatus)
    };
    struct LogOutResult {  // without FIELDS, as results are neither saved nor sent
        std::string errorMsg;
        bool IsError() const { return !errorMsg.empty(); }
    };
    struct LoginValidationResult : LogOutResult {
        UserCredentialState credentialState = UserCredentialState::Authorized;
        // An error means that nothing was confirmed.
        bool IsLoginValid() const { return !IsError() && credentialState == UserCredentialState::Authorized; }
    };
    struct LogInResult : LoginValidationResult {
        UserInfo userInfo;
    };

    class SignInProvider {
    public:
        virtual ~SignInProvider() = default;
        virtual bool IsProviderAvailable() const = 0;
        virtual void Login(Callback<const LogInResult&> answer) = 0;
        virtual void Logout(Callback<const LogOutResult&> answer) = 0;
        virtual void IsLoginValid(Callback<const LoginValidationResult&> answer) = 0;
    };

    static void Register(Provider name, SignInProvider* provider);  // null: removes it
    static SignInProvider* GetProvider(Provider name);              // null if there is none
    static bool IsProviderAvailable(Provider name);
    static void Login(Provider name, Callback<const LogInResult&> answer);
    static void Logout(Provider name, Callback<const LogOutResult&> answer);
};
