#include "ui/text/TextValues.h"

#include "core/Files.h"
#include "core/Record.h"

#include <QMetaEnum>
#include <QQmlEngine>

namespace Dravelin {

static const int registeredTopics = qmlRegisterUncreatableMetaObject(TextValues::staticMetaObject, DRAVELIN_QML_MODULE,
                                                                     1, 0, "TextValues", "It only names the topics.");

QList<TextValues::Languages> TextValues::Strings(TopicLanguage topic) {
    static const auto table = [] {
        QMap<TopicLanguage, QList<Languages>> topics;
        const QMetaEnum names = QMetaEnum::fromType<TopicLanguage>();
        for (int i = 0; i < names.keyCount(); ++i) {
            const auto file = ReadFile(QString(":/qml/Dravelin/Ui/texts/%1.json").arg(names.key(i)));
            for (const QStringList& texts : FromJson<QList<QStringList>>(ParseJson(file.value_or("[]"))))
                topics[TopicLanguage(names.value(i))].append({texts});
        }
        return topics;
    }();
    return table.value(topic);
}

} // namespace Dravelin
