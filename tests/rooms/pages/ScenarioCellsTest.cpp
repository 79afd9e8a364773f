#include "rooms/common/NewScenarioLobbyExtensions.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "tests/support/SceneTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;

class ScenarioCells : public SceneTest {
public:
    ~ScenarioCells() override { Catalogue().Reset(); }

    static ScenarioCatalogState& Catalogue() { return ScenarioCatalogState::Combined(); }
    static void Announce(const QList<int>& ids, const QList<InteractionScenarioDisplayOrder>& order = {}) {
        InteractionCapabilityResponse answer{
            .Accepted = true, .Features = {"ordered-state", "generic-ability", "dynamic-panel", "pilot-settings"}};
        for (const int id : ids)
            answer.Scenarios.append({.ScenarioId = id, .DisplayName = QString("newer %1").arg(id)});
        if (!order.isEmpty())
            answer.ScenarioDisplayOrder = order;
        Catalogue().Apply(answer);
    }
    static void WithdrawClassic(int id) {
        Catalogue().Apply(
            {.Accepted = true, .RequestedScenarioId = id, .SettingsOnly = true, .Features = {"pilot-settings"}});
    }

    NewScenarioLobbyExtensions& ShowCells(const QString& settings) {
        Load(QString(R"(import Dravelin.Rooms
            Item {
                anchors.fill: parent
                NewScenarioLobbyExtensions { id: scenarios; %1 }
                ScenarioGrid { choices: scenarios }
            })")
                 .arg(settings));
        auto& choices = *Find<NewScenarioLobbyExtensions>();
        QObject::connect(&choices, &NewScenarioLobbyExtensions::changed,
                         [this](int id, bool isOn) { told.append({id, isOn}); });
        return choices;
    }
    QList<int> Shown() const {
        QList<int> ids;
        const QAbstractItemModel* cells = Find<NewScenarioLobbyExtensions>()->Cells();
        for (int row = 0; row < cells->rowCount(); ++row)
            ids.append(cells->data(cells->index(row, 0), Qt::UserRole).toMap()["id"].toInt());
        return ids;
    }

    QList<std::pair<int, bool>> told;
};

TEST_F(ScenarioCells, StandInTheOrderOfTheServerOrElseOfThePage) {
    ShowCells("descending: true");
    EXPECT_THAT(Shown(), ElementsAre(7, 6, 5, 4, 3, 2, 1, 0));
    Announce({8, 18, 9});
    EXPECT_THAT(Shown(), ElementsAre(18, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0));
    // Those that the server leaves out go by their number.
    Announce({8, 18, 9}, {{2, 0}, {9, 4}, {3, 4}});
    EXPECT_THAT(Shown(), ElementsAre(2, 18, 3, 9, 8, 7, 6, 5, 4, 1, 0));
    Catalogue().Reset();
    EXPECT_THAT(Shown(), ElementsAre(7, 6, 5, 4, 3, 2, 1, 0));

    ShowCells("multiple: true");
    Announce({12, 8});
    EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8, 12));
}

TEST_F(ScenarioCells, OneIsAlwaysChosenAndComesBackWithItsScenario) {
    Announce({12, 8});
    const NewScenarioLobbyExtensions& choices = ShowCells("");
    EXPECT_EQ(choices.selection, 0);
    Click("newer 12");
    Click("newer 12");
    EXPECT_EQ(choices.selection, 12);
    EXPECT_FALSE(isChecked(FindShown("scenario0")));
    Picture("scenario-cells");

    Catalogue().Reset();
    EXPECT_EQ(choices.selection, 0);
    EXPECT_TRUE(isChecked(FindShown("scenario0")));
    Announce({12});
    EXPECT_EQ(choices.selection, 12);
    EXPECT_THAT(told, ElementsAre(std::pair(12, true), std::pair(0, true), std::pair(12, true)));

    Click("scenario1");
    WithdrawClassic(1);
    WithdrawClassic(0);
    EXPECT_EQ(choices.selection, 2);
    EXPECT_FALSE(FindShown("scenario0"));
}

TEST_F(ScenarioCells, SeveralCanBeChosenButOnlyOfThoseOnOffer) {
    Announce({12});
    NewScenarioLobbyExtensions& choices = ShowCells("multiple: true");
    choices.SetSelection({12, 3, 9});
    EXPECT_TRUE(told.isEmpty());
    EXPECT_THAT(choices.Selected(), ElementsAre(3, 12));
    Click("newer 12");
    Click("scenario0");
    EXPECT_THAT(choices.Selected(), ElementsAre(0, 3));
    EXPECT_THAT(told, ElementsAre(std::pair(12, false), std::pair(0, true)));
    EXPECT_EQ(choices.selection, -1);
}

} // namespace
} // namespace Dravelin::NewScenariosClient
