#include "protocol/messages/MessageGame.h"

namespace Dravelin {
namespace {
const CodeIndex<GameCode>& Index() {
    static const CodeIndex<GameCode> index(GameCodes());
    return index;
}
} // namespace

MessageGameType MessageGame::TranslateMessage(QStringView message, QStringList& Params) {
    Fields fields;
    const GameCode* code = Index().Find(SplitFields(message, Separator, fields));
    // Written in place, so that a caller who keeps the list allocates nothing.
    Params.resize(fields.size());
    for (qsizetype index = 0; index < fields.size(); ++index)
        Params[index].setUnicode(fields[index].data(), fields[index].size());
    return code ? code->type : MessageGameType::Unknown;
}

RightToSpeak MessageGame::RightToSpeakAfter(QStringView message) {
    Fields fields;
    const GameCode* code = Index().Find(SplitFields(message, Separator, fields));
    return code ? code->rightToSpeak : RightToSpeak::Stays;
}

QString MessageGame::CodeOf(MessageGameType type) {
    const GameCode* code = Index().Find(type);
    return code ? QString::fromLatin1(code->text) : QString();
}

QString MessageGame::NameOf(MessageGameType type) {
    const GameCode* code = Index().Find(type);
    return QString::fromLatin1(code ? code->name : "Unknown");
}

} // namespace Dravelin
