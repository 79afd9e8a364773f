/*
 * Keeps state as one JSON object. Write only registers a function for a part; Save calls them all,
 * so each part is written as it stands at that moment.
 */
#include "localserver/accounts/StateFile.h"

#include "core/Files.h"

#include <QFile>

namespace Dravelin::Local {

StateFile::StateFile(QString path) : m_path(std::move(path)) {
    if (!QFile::exists(m_path))
        return;
    m_kept = ParseJson(ReadFile(m_path).value_or(""));
    if (!m_kept.is_object())
        throw std::runtime_error(m_path.toStdString() + " does not hold the servers' state.");
}

void StateFile::Write(const std::string& name, std::function<Json()> part) {
    m_parts[name] = std::move(part);
}

void StateFile::Save() const {
    if (m_path.isEmpty())
        return;
    // Starting from what was read carries over the parts that nobody has registered.
    Json state = m_kept;
    for (const auto& [name, part] : m_parts)
        state[name] = part();
    if (!ReplaceFile(m_path, WriteJson(state, 2), {.ownerOnly = true}))
        throw std::runtime_error("The servers' state cannot be written to " + m_path.toStdString() + ".");
}

} // namespace Dravelin::Local
