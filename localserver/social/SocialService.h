#pragma once

#include "localserver/service/Services.h"

namespace Dravelin::Local {

class Backend;

/// Who is friends with whom, who follows whom, and who may see that. The ready account has friends, followers and
/// requests from the start, among the made-up players of the leaderboard.
class SocialService : public QObject {
    Q_OBJECT

public:
    /// Shows its lists to nobody.
    static constexpr int ReservedPlayer = 900'050;
    /// Has blocked the ready account.
    static constexpr int SulkingPlayer = 900'051;

    explicit SocialService(Services& services);

    /// Answers every change with the code for "another operation is under way".
    bool isBusy = false;

    /// Without being asked. Not saved yet.
    void Befriend(int one, int other);
    bool EndFriendship(int one, int other);
    /// And none has blocked the other.
    bool AreFriends(int one, int other) {
        return FindBetween(m_state.friendships, one, other) && !AreApart(one, other);
    }

signals:
    void friendshipChanged(int one, int other);

private:
    /// From one player to another. What both share, such as a friendship, stands here once.
    struct Link {
        qint64 id = 0;
        int from = 0;
        int to = 0;
        /// In UTC, with seven decimals, so that texts sort like times.
        QString since;
        RECORD(id, from, to, since)
    };
    struct Privacy {
        bool showFriendsList = true;
        bool showFollowersList = true;
        bool showFollowingList = true;
        RECORD(showFriendsList, showFollowersList, showFollowingList)
    };
    struct State {
        QList<Link> friendships;
        QList<Link> follows;
        QList<Link> requests;
        QList<Link> blocks;
        QMap<int, Privacy> privacy;
        qint64 lastId = 0;
        RECORD(friendships, follows, requests, blocks, privacy, lastId)
    };
    /// A row of a list: the other player, and the link to them.
    struct Row {
        int player;
        Link link;
    };
    using Change = std::function<int(int sender, int target, const Request&)>;

    void ServeLists(Services& services);
    void ServeChanges(Services& services);
    void MakeUpLinks();

    void Add(QList<Link>& links, int from, int to);
    static Link* Find(QList<Link>& links, int from, int to);
    /// In either direction.
    static Link* FindBetween(QList<Link>& links, int one, int other);
    static int Remove(QList<Link>& links, const Link* link);
    bool AreApart(int one, int other) { return FindBetween(m_state.blocks, one, other); }

    QList<Row> ListOf(const QString& list, int player) const;
    Json PageOf(const QString& list, int player, const Request& request) const;
    /// 1, or the code by which that player's list is refused to the reader.
    int AccessTo(const QString& list, int player, int reader);
    int Answer(int sender, const Request& request);

    AccountStore& m_accounts;
    Backend& m_backend;
    State m_state;
};

} // namespace Dravelin::Local
