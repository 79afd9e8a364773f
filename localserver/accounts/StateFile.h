#pragma once

#include "core/Record.h"

#include <functional>

namespace Dravelin::Local {

/// What the local servers keep between runs: one file, with a part for each service. It is replaced whole, so what
/// several services change before a Save is kept together or, after a kill, not at all.
class StateFile {
public:
    /// Without a path nothing is kept. Throws when the file is there and cannot be read.
    explicit StateFile(QString path = {});

    /// Fills `part` with what was kept under the name, if anything, and keeps it there from now on. It must live as
    /// long as the servers. Throws when what was kept does not fit.
    template <class T>
    void Keep(const std::string& name, T& part) {
        Read(name, part);
        Write(name, [&part] { return ToJson(part); });
    }
    /// The two halves of Keep, for a part that is held in another form.
    template <class T>
    void Read(const std::string& name, T& part) const {
        if (m_kept.contains(name))
            ReadInto(m_kept[name], part);
    }
    void Write(const std::string& name, std::function<Json()> part);

    /// Throws when the file cannot be written.
    void Save() const;

private:
    QString m_path;
    /// As it was read. The parts of services that no longer run, or do not run yet, stay as they are.
    Json m_kept = Json::object();
    std::map<std::string, std::function<Json()>> m_parts;
};

} // namespace Dravelin::Local
