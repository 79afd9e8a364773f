#pragma once

#include "protocol/records/Games.h"
#include "services/lists/RemotePage.h"

namespace Dravelin {

/// The controller of the page on which a player reserves room names and renames them.
class RoomNameManager : public RemotePage {
    Q_OBJECT
    SCENE_INSTANCE(RoomNameManager, instance)
    ELEMENT(rootRoomNames)
    TEMPLATE(roomNameItemTemplate)
    ELEMENT(txtNameJadid)
    ELEMENT(panelEditName)
    ELEMENT(txtEditName)

public:
    static constexpr int ShortestName = 5;
    static constexpr int MostNames = 3;

    QList<RoomName> names;
    int idEditName = -1;

    Q_INVOKABLE void BindDataFromServer();
    Q_INVOKABLE void AddNewName();
    void ShowEditName(int IdEditName, const QString& oldName);
    Q_INVOKABLE void SaveEditName();

protected:
    void OnShown() override;

private:
    void DrawNames(const QList<RoomName>& answer);
};

/// One reserved name, and how far its review has come.
class RoonNameItem : public Component {
    Q_OBJECT
    ELEMENT(txtName)
    ELEMENT(txtState)
    SHOWN_VALUE(int, state, -1)

public:
    int id = 0;
    QString Name;

    void Bind(int nameId, int reviewState, const QString& name);
    Q_INVOKABLE void Edit() { RoomNameManager::instance->ShowEditName(id, Name); }
};

} // namespace Dravelin
