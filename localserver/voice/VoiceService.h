#pragma once

#include <QObject>

namespace Dravelin::Local {

class Services;

/// Lets people talk in the local rooms.
class VoiceService : public QObject {
public:
    explicit VoiceService(Services& services);
};

} // namespace Dravelin::Local
