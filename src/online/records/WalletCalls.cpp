#include "online/records/WalletCalls.h"

#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"

void WalletCall::Keep(const QV_Wallet& now) const {
    if (SameFields(user, QV_SignedIn::Me())) QV_SignedIn::Player()->wallet->CopyFrom(now);
}
