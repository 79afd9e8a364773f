#include "ui/text/TextValues.h"

#include "core/Files.h"
#include "core/Record.h"

#include <QMetaEnum>
#include <QQmlEngine>

namespace Dravelin {

static const int registeredTopics = qmlRegisterUncreatableMetaObject(TextValues::staticMetaObject, DRAVELIN_QML_MODULE,
                                                                     1, 0, "TextValues", "It only names the topics.");

namespace {

using Table = QMap<TopicLanguage, QList<TextValues::Languages>>;

const Table& AllTopics() {
    static const Table table = [] {
        Table topics;
        const QMetaEnum names = QMetaEnum::fromType<TopicLanguage>();
        for (int i = 0; i < names.keyCount(); ++i) {
            const auto file = ReadFile(QString(":/qml/Dravelin/Ui/texts/%1.json").arg(names.key(i)));
            for (const QStringList& texts : FromJson<QList<QStringList>>(ParseJson(file.value_or("[]"))))
                topics[TopicLanguage(names.value(i))].append({texts});
        }
        return topics;
    }();
    return table;
}

} // namespace

QList<TextValues::Languages> TextValues::Strings(TopicLanguage topic) {
    return AllTopics().value(topic);
}

int TextValues::LanguageCount() {
    qsizetype fewest = std::numeric_limits<int>::max();
    for (const QList<Languages>& entries : AllTopics())
        for (const Languages& entry : entries)
            fewest = std::min(fewest, entry.Texts.size());
    return int(fewest);
}

} // namespace Dravelin
