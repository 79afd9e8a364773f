#pragma once

#include "core/Task.h"
#include "protocol/records/Profiles.h"
#include "services/lists/PagedList.h"

namespace Dravelin {

/// One badge: its title, and the delivered picture of its number.
class UserAchivementUIElement : public Component {
    Q_OBJECT
    ELEMENT_AS(txt, Txt)
    ELEMENT(deliveredBadge)

public:
    void BindData(const QString& text, int imgIndex);
};

/// The badges of a user, newest first. The achievements page has one for the player's own, and the profile card one.
class PanelAchivementBinder : public PagedRecords<UserAchivement, &UserAchivement::Id> {
    Q_OBJECT

public:
    /// Shows these rows and pages on from them; for a user below 1 there is no paging.
    void Draw(const QList<UserAchivement>& values, int targetUserId);
    void drawConversation(const QList<UserAchivement>& values, bool ownProfile);
    Task<> LoadFirstAsync(int targetUserId);
    /// Reads the signed-in account's badges anew.
    Q_INVOKABLE void BindProfileUserAchivement() { Forget(LoadFirstAsync(CachedAccount().ID)); }

protected:
    void LoadNextPage() override { Forget(LoadPage()); }
    void DrawRow(QQuickItem* row, int index) override;
    void OnHidden() override;

private:
    Task<> LoadPage();

    int cursor = -1;
    CancellationSource request;
};

} // namespace Dravelin
