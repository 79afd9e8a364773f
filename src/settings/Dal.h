#pragma once

#include "protocol/records/LastGameinfo.h"
#include "protocol/records/LoginData.h"
#include "protocol/records/ServerModel.h"
#include "protocol/records/TalkTime.h"

/// What the client keeps on the device between runs, over the stage's `Preferences`. Every write is saved at once, and
/// a stored value that does not parse reads as absent. Main thread only.
namespace Dravelin::Dal {

bool isFirstRun();
void setFirstRun(int value);

/// A device without an identity is given a guest's.
QString GetUserIdentifire();
QString GetNewUserIdentifire();
void SetNewUserIdentifire(const QString& newID);
void ClearUserIdentifire();

/// "GuestPlayer" on a fresh install, empty after a sign-out.
QString GetUserName();
void SetUserName(const QString& username);
/// Empty when nobody is signed in.
QString GetTokenDB();
void SetTokenDB(const QString& token);
std::optional<LoginData> GetLoginData();
/// The password is left out.
void SetLoginData(std::optional<LoginData> loginData);

void SetLastSmsTime(const QDateTime& time);
/// Always true: the backend enforces the wait.
bool OkToSmsTime(int delaySeconds);
/// Negative once the wait is over; 0 when no SMS was ever asked for.
int GetReaminingSmsTime(int delaySeconds);

std::optional<TalkTime> getTalkTime();
void setTalkTime(const QString& json);

std::optional<LastGameinfo> GetLastGameInfo();
void SetLastGameInfo(const std::optional<LastGameinfo>& gameInfo);
std::optional<ServerModel> GetServerModel();
void SetServerModel(const std::optional<ServerModel>& serverModel);
std::optional<LastChalenge> GetLastChalenge();
void SetLastChalenge(const std::optional<LastChalenge>& lastChalenge);
int GetLastGameRoleIndex();
void SetLastGameRoleIndex(int roleIndex);
QList<int> GetLastGameRolesInGame();
void SetLastGameRolesInGame(const QList<int>& roles);
bool GetBackToGameActivated();
void SetBackToGameActivated(bool state);

int GetLastMessageBoardIndex();
void SetLastMessageBoardIndex(int index);
int GetResolationIndex();
void SetResolationIndex(int index);
int GetMicOpenIndex();
void SetMicOpenIndex(int index);
int GetAutoGainIndex();
void SetAutoGainIndex(int index);
bool GetLikeButtonActive();
void SetLikeButtonActive(bool state);
bool GetAutoConfirm();
void SetAutoConfirm(bool state);
bool GetBatterySave();
void SetBatterySave(bool state);
bool GetStreamMode();
void SetStreamMode(bool state);
bool GetEnableMessageNotification();
void SetEnableMessageNotification(bool state);

/// A volume that was never stored becomes `defaultValue`.
float getVolumeFx(float defaultValue);
void updateVolumeFx(float value);
float getVolumeMusic(float defaultValue);
void updateVolumeMusic(float value);
float getVolumeRavi(float defaultValue);
void updateVolumeRavi(float value);

} // namespace Dravelin::Dal
