#include "assistant/SessionCredentials.h"

#include "protocol/assistant/MessageInputValidator.h"

namespace Dravelin::Assistant {
namespace {
constexpr int LongestUsername = 128;
constexpr qsizetype LongestToken = 4096;
} // namespace

SessionCredentials::SessionCredentials(const QString& username, const QString& token)
    : m_username(username), m_token(token) {
    int characters = 0;
    if (!MessageInputValidator::TryCountCharacters(username, characters) || characters > LongestUsername)
        throw Error("نام کاربری حداکثر ۱۲۸ کاراکتر معتبر دارد.", "username");
    if (MessageInputValidator::HasControls(username))
        throw Error("نام کاربری دارای کاراکتر نامعتبر است.", "username");
    if (token.size() > LongestToken)
        throw Error("طول توکن بیش از حد مجاز است.", "token");
    if (std::ranges::any_of(token, [](QChar character) { return character < u' ' || character > u'~'; }))
        throw Error("قالب توکن معتبر نیست.", "token");
}

} // namespace Dravelin::Assistant
