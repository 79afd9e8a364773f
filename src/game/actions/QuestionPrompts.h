#pragma once

#include "game/actions/TimedPrompt.h"
#include "protocol/messages/MessageGame.h"

namespace Dravelin {

/// Asks the interrogator whether the interrogation goes on to a vote.
class ContiniueInQuestBazporsManager : public TimedPrompt {
    Q_OBJECT

public:
    void Show() { Open(); }
    Q_INVOKABLE void Sendcontiniue() { Reply(MessageGame::CreateMessageContiniueInquestBazporsResualt(true)); }
    Q_INVOKABLE void SendCancel() { Reply(MessageGame::CreateMessageContiniueInquestBazporsResualt(false)); }
};

/// Asks the protector whether to step in.
class MohafezQuestion : public TimedPrompt {
    Q_OBJECT

public:
    void Show() { Open(); }
    Q_INVOKABLE void Sendcontiniue() { Reply(MessageGame::CreateMessageMohafezQuestionAnswer(true)); }
    Q_INVOKABLE void SendCancel() { Reply(MessageGame::CreateMessageMohafezQuestionAnswer(false)); }
};

/// Asks the seer which side to play for.
class NostradamoosChooseSideManager : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtCountCity)
    ELEMENT(txtCountDeraz)

public:
    void Show(int countCity, int countDeraz);
    Q_INVOKABLE void SendFanDeraz() { Reply(MessageGame::CreateMessageNostradamoosBlongToSide(true)); }
    Q_INVOKABLE void SendFanCity() { Reply(MessageGame::CreateMessageNostradamoosBlongToSide(false)); }
};

/// Breaks the tie between two candidates of a vote.
class VoteNotcompleteManager : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtPlayer1)
    ELEMENT(txtPlayer2)

public:
    void Show(int firstSeat, int secondSeat);
    Q_INVOKABLE void SendVotePlayer1() { Reply(MessageGame::CreateMessageVoteIs(IdPlayer1)); }
    Q_INVOKABLE void SendVotePlayer2() { Reply(MessageGame::CreateMessageVoteIs(IdPlayer2)); }

    int IdPlayer1 = -1;
    int IdPlayer2 = -1;
};

/// Lays out the cards of a last move for all to see; only the player who leaves may pick one.
class LastMoveManager : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtPlayerName)
    ELEMENT(txtPlayerNumber)
    ELEMENT(root)
    TEMPLATE(templateCard)
    SHOWN_VALUE(bool, isChooser, false)

public:
    LastMoveManager() : TimedPrompt(10) {}
    void Show(int idInRoom, const QList<int>& cardsId);

protected:
    void OnHidden() override;
};

} // namespace Dravelin
