#include "hub/QV_SignIn.h"
#include "engine/base/Log.h"

#include <map>

namespace {

std::map<QV_SignIn::Provider, QV_SignIn::SignInProvider*>& Providers() {
    // Created on the first use, because providers may register before `main`.
    static auto* all = new std::map<QV_SignIn::Provider, QV_SignIn::SignInProvider*>;
    return *all;
}

template <class T>
T NotSupported(QV_SignIn::Provider name) {
    T result;
    result.errorMsg = fmt::format("SignIn Provide {} not supported", NameOf(name));
    return result;
}

}  // namespace

void QV_SignIn::Register(Provider name, SignInProvider* provider) { Providers()[name] = provider; }

QV_SignIn::SignInProvider* QV_SignIn::GetProvider(Provider name) {
    auto found = Providers().find(name);
    return found == Providers().end() ? nullptr : found->second;
}

bool QV_SignIn::IsProviderAvailable(Provider name) {
    SignInProvider* provider = GetProvider(name);
    return provider && provider->IsProviderAvailable();
}

void QV_SignIn::Login(Provider name, Callback<const LogInResult&> answer) {
    Log::Debug("SignIn", "{}: {}", NameOf(name), GetProvider(name) ? "asked" : "there is none");
    if (SignInProvider* provider = GetProvider(name)) provider->Login(std::move(answer));
    else answer(NotSupported<LogInResult>(name));
}

void QV_SignIn::Logout(Provider name, Callback<const LogOutResult&> answer) {
    if (SignInProvider* provider = GetProvider(name)) provider->Logout(std::move(answer));
    else answer(NotSupported<LogOutResult>(name));
}
