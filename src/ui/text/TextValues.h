#pragma once

#include <QObject>
#include <QStringList>

namespace Dravelin {

/// The table of localised texts. A topic is the file texts/<its name>.json: a list of entries, each of them a list
/// with one text for each language.
class TextValues {
    Q_GADGET

public:
    enum class TopicLanguage {
        RoleNameMozakere,
        RoleNameNato,
        HelpMozakere,
        HelpNato,
        Tutorials,
        Settings,
        GameStrings,
        ToastValues,
        RoleNameBazpors,
        RoleNamePedarkhande,
        HelpBazpors,
        HelpPedarkhande,
        SenarioName,
        UserType,
        RoleNameJack,
        HelpJack,
        RoleNameZudiac,
        HelpZudiac,
        RoleFact,
        HelpFact,
        RoleNameMasson,
        HelpMasson,
        RoleNameSherlook,
        HelpSherlook,
    };
    Q_ENUM(TopicLanguage)

    struct Languages {
        QStringList Texts;
    };

    /// The entries of a topic, by their number; none for a topic without a file.
    static QList<Languages> Strings(TopicLanguage topic);
    /// The languages in which every text exists.
    static int LanguageCount();
};

using TopicLanguage = TextValues::TopicLanguage;

} // namespace Dravelin
