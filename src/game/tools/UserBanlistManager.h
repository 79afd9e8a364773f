#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The names that are banned from the room, asked for anew each time the list is shown. The main scene holds the one
/// instance.
class UserBanlistManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(UserBanlistManager, instance)
    ELEMENT(root)
    TEMPLATE(templateBanlItem)

public:
    Q_INVOKABLE void Request();
    /// Adds to the rows that are there.
    void Bind(const QStringList& usernames);

signals:
    void requested();
    void answered();

protected:
    void OnCreated() override;
    void OnShown() override { Request(); }
};

/// One row of the ban list.
class BanListItem : public Component {
    Q_OBJECT
    ELEMENT(txtUsername)

public:
    QString username;

    void Bind(const QString& name);
    /// Lifts the ban and removes the row.
    Q_INVOKABLE void RemoveFromBan();
};

} // namespace Dravelin
