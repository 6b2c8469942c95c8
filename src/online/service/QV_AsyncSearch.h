#pragma once
#include "online/service/QV_AsyncTopic.h"

class QV_Login;
class QV_User;

// Finding accounts: those of this device or of a linked account, and other players by name.
class QV_AsyncSearch : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncSearch> Instance;

    void SearchProfiles(const TextMap& queries, const std::vector<std::string>& extraFields, Tag tag);
    void SearchUsers(Text name, bool userNameOnly, Tag tag);
    void SearchUsersOfLevel(int level, Tag tag);

    static inline SuccessEvent<const List<QV_Login>&> OnSearchProfilesSuccessEvent;
    static inline SuccessEvent<const List<QV_User>&> OnSearchUsersSuccessEvent;
    static inline FailureEvent OnSearchProfilesFailureEvent, OnSearchUsersFailureEvent;

    void Created() override;

private:
    void SignedOut() override { searching_ = By::None; }
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    void OnSearched(const List<OBUser>& users, Tag tag);
    void OnUsers(Tag tag);

    enum class By { None, Level, UserNameOnly, Name, UserName, FirstName } searching_ = By::None;
    std::string searchedName_;
    List<QV_User> usersFound_;
};
