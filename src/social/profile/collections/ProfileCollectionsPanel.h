#pragma once

#include "account/SessionEndWatch.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "social/profile/collections/ProfileCollectionCard.h"
#include "social/profile/collections/ProfileCollectionsContext.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::ProfileCollections {

/// Shows one collection of one player, as a grid of cards that grows page by page. The signed-in player's own items are
/// put on and off here.
class ProfileCollectionsPanel : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* cards READ Cards CONSTANT)
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
    /// The picture of the player whose page this is; it follows the avatar that is put on here.
    ELEMENT(profileAvatar)

    SHOWN_VALUE(QString, heading, {})
    SHOWN_VALUE(QStringList, filters, {})
    SHOWN_VALUE(int, filter, 0)
    SHOWN_VALUE(bool, changing, false)
    /// The buttons of the cards may be pressed.
    SHOWN_VALUE(bool, canAct, false)

public:
    using CardList = RecordRows<ProfileCollectionCard, &ProfileCollectionCard::id>;

    CardList* Cards() { return &m_cards; }
    PagedLoad* Pages() { return &m_pages; }

    /// Which collection is shown, by its `ProfileCollectionKind`, and whose; 0 is nobody. It is loaded once in sight.
    Q_INVOKABLE void Open(int kind, int userId);
    Q_INVOKABLE void SelectFilter(int index);
    /// The button of a card: puts the item on, or an emoji off.
    Q_INVOKABLE void Activate(const QString& id);

protected:
    void OnShown() override;
    void OnHidden() override { Reset(); }

private:
    struct ReadPage {
        ApiResult<ProfileCollectionPage> Page;
        bool VipComplete = false;
    };

    bool BindContext();
    Task<> LoadAsync(PagedLoad::Part part);
    Task<ReadPage> ReadPageAsync(Scope load);
    void Add(const ProfileCollectionPage& page);
    Task<> ActivateAsync(ProfileCollectionItem item);
    void Render();
    void BeginAgain();
    void Reset();
    /// What there is to say about the pages read so far.
    void ShowLoaded();
    void ShowAvatar(std::optional<int> avatar);
    bool IsOwn() const {
        return m_context && m_kind == ProfileCollectionKind::Ownership && m_target == m_context->UserId;
    }

    CardList m_cards;
    QList<ProfileCollectionItem> m_items;
    std::optional<ProfileCollectionsContext> m_context;
    SessionEndWatch m_sessionEnd;
    ProfileCollectionKind m_kind = ProfileCollectionKind::Ownership;
    int m_target = 0;
    /// The first tab of the achievements begins with those of another series, and this one has been read.
    bool m_isVipComplete = false;
    /// The account's own items are known, and nothing is on its way.
    bool m_isOwnReady = false;
    LoadScope m_change{this};
    PagesAfter<qint64> m_pages{this, [this](auto part) { return LoadAsync(part); }};
};

} // namespace Dravelin::ProfileCollections
