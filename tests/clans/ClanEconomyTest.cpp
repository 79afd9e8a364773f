#include "api/GemTurn.h"
#include "clans/client/ClanEconomySession.h"
#include "core/Files.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

#include <QDir>
#include <QTemporaryDir>

namespace Dravelin::Clans {
namespace {

constexpr int Creator = 7;

class ClanEconomy : public CoreTest {
public:
    auto Open(int account = Creator) {
        return std::make_shared<ClanEconomySession>(ClanClient({service, "token"}),
                                                    ClanOperationJournal(folder.path(), "realm", account), account);
    }
    static auto Give(const std::shared_ptr<ClanEconomySession>& session, qint64 gems) {
        return session->Confirm(ClanOperationKind::Transfer, 3, 9, gems);
    }
    void Refuse(int status, const QString& code) {
        service->answer = ApiError(ApiErrorKind::Http, "", status, {}, R"({"Code":")" + code + R"("})");
    }
    /// As a server does that has paid `gems` under the id that it was last sent.
    void Confirm(int gems) {
        service->Answer(QString(R"({"Id":1,"ClanId":3,"OperationId":"%1","ActorUserId":7,"TargetUserId":9,)"
                                R"("Amount":%2,"SourceType":"MemberTransfer"})")
                            .arg(service->sent["OperationId"].get<QString>())
                            .arg(-gems));
    }
    QStringList Files() const { return QDir(folder.path()).entryList(QDir::Files); }

    QTemporaryDir folder;
    std::shared_ptr<ScriptedBackend> service = std::make_shared<ScriptedBackend>();
};

TEST_F(ClanEconomy, ALostAnswerIsFollowedUpAfterARestartUnderTheSameId) {
    service->answer = ApiError(ApiErrorKind::Network);
    service->arrived = [&] { EXPECT_EQ(Files().size(), 1); };
    EXPECT_TRUE(Await(Give(Open(), 50)).IsFailure());
    const Json first = service->sent;

    const auto session = Open();
    EXPECT_EQ(session->Pending()->Value, 50);
    service->requests.clear();
    EXPECT_EQ(Await(Give(session, 51)).Error().Message, "CLAN_OPERATION_UNRESOLVED");
    EXPECT_TRUE(service->requests.isEmpty());
    Refuse(400, "INSUFFICIENT_TREASURY_BALANCE");
    EXPECT_TRUE(Await(Give(session, 50)).IsFailure());
    EXPECT_EQ(service->sent, first);
    Refuse(404, "");
    EXPECT_TRUE(Await(session->Recover()).IsFailure());
    EXPECT_TRUE(session->Pending());
    EXPECT_FALSE(Open(8)->Pending());

    service->sent = first;
    Confirm(50);
    EXPECT_TRUE(Await(session->Recover()).IsSuccess());
    EXPECT_FALSE(session->Pending());
    EXPECT_TRUE(Files().isEmpty());
}

TEST_F(ClanEconomy, AnUpdateKeepsWhatIsPending) {
    ASSERT_TRUE(ReplaceFile(
        folder.filePath("clan-971ABE1243B91E49DC33732263E0BCA12563B9B225221321B7DC45409157BA38.json"),
        R"({"OperationId":"11111111-1111-1111-1111-111111111111","Kind":0,"ActorId":7,"ClanId":3,"UserId":9,)"
        R"("Value":50,"Uncertain":true})"));
    EXPECT_TRUE(Open()->Pending());
}

TEST_F(ClanEconomy, OnlyWhatTheServerNeitherAcceptsNorKnowsCanBePutAside) {
    const auto session = Open();
    const auto repeat = [&](const ApiError& failure) {
        service->answer = failure;
        EXPECT_TRUE(Await(Give(session, 500'000)).IsFailure());
        EXPECT_FALSE(session->CanPutAside());
    };
    const auto isUnknown = [&] {
        Refuse(404, "");
        EXPECT_TRUE(Await(session->Recover()).IsFailure());
        return session->CanPutAside();
    };
    const ApiError lost(ApiErrorKind::Network);
    const ApiError refused(ApiErrorKind::Http, "", 409, {}, R"({"Code":"INSUFFICIENT_TREASURY_BALANCE"})");
    repeat(lost);
    EXPECT_FALSE(isUnknown());
    repeat(refused);
    EXPECT_TRUE(isUnknown());
    repeat(lost);
    EXPECT_FALSE(isUnknown());
    EXPECT_FALSE(session->PutAside());

    repeat(refused);
    EXPECT_TRUE(isUnknown());
    EXPECT_TRUE(session->PutAside());
    EXPECT_FALSE(session->Pending());
    EXPECT_TRUE(Files().isEmpty());
}

TEST_F(ClanEconomy, OnlyACertainRefusalEndsAFirstAttempt) {
    const auto session = Open();
    Refuse(400, "INSUFFICIENT_TREASURY_BALANCE");
    EXPECT_TRUE(Await(Give(session, 50)).IsFailure());
    EXPECT_FALSE(session->Pending());
    EXPECT_TRUE(Files().isEmpty());

    Refuse(409, "OPERATION_ID_CONFLICT");
    EXPECT_TRUE(Await(Give(session, 50)).IsFailure());
    EXPECT_TRUE(session->Pending());
    EXPECT_EQ(Files().size(), 1);
}

TEST_F(ClanEconomy, AWrongReceiptLeavesItPending) {
    const auto session = Open();
    service->arrived = [&] { Confirm(-50); };
    EXPECT_TRUE(Await(Give(session, 50)).Error().OperationMayHaveCompleted);
    service->arrived = [&] {
        Confirm(50);
        EXPECT_FALSE(NextGemTurn().IsDone()) << "The creator may give them to himself.";
    };
    EXPECT_TRUE(Await(Give(session, 50)).IsSuccess());
    EXPECT_FALSE(session->Pending());
}

TEST_F(ClanEconomy, WhatCannotBeWrittenDownIsNotSent) {
    const auto session = Open();
    const QString path = folder.path();
    folder.remove();
    QFile inItsPlace(path);
    EXPECT_TRUE(inItsPlace.open(QIODevice::WriteOnly));
    EXPECT_EQ(Await(Give(session, 50)).Error().Message, ClanEconomySession::CannotWrite);
    EXPECT_TRUE(service->requests.isEmpty());
    EXPECT_FALSE(session->Pending());
    inItsPlace.remove();
}

TEST_F(ClanEconomy, ALateOutcomeForgetsNoOtherOperation) {
    const ClanOperationJournal journal(folder.path(), "realm", Creator);
    const ClanOperation earlier{QUuid::createUuid(), ClanOperationKind::Transfer, Creator, 3, 9, 50};
    const ClanOperation later{QUuid::createUuid(), ClanOperationKind::Vip, Creator, 3, 9, 3'000'000'000};
    EXPECT_TRUE(journal.Write(later));
    EXPECT_TRUE(journal.Clear(earlier));
    EXPECT_EQ(journal.Read(), later);
}

TEST_F(ClanEconomy, ADamagedJournalIsLeftAlone) {
    service->answer = ApiError(ApiErrorKind::Network);
    Await(Give(Open(), 50));
    QFile file(folder.filePath(Files().first()));
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    const QByteArray whole = file.readAll();
    file.close();
    for (const QByteArray& damaged :
         {whole.left(40), QByteArray(whole).replace(R"("Kind":0)", R"("Kind":2)"),
          QByteArray(whole).replace(R"("ActorId":7)", R"("ActorId":8)"),
          QByteArray(whole).replace(R"({"Op)", R"({"More":1,"Op)"), whole + QByteArray(2048, ' ')}) {
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(damaged);
        file.close();
        EXPECT_ANY_THROW(Open()) << damaged.toStdString();
        EXPECT_EQ(file.size(), damaged.size());
    }
}

} // namespace
} // namespace Dravelin::Clans
