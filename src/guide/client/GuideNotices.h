#pragma once

#include "api/ApiResult.h"

/// What the player reads in place of a guide.
namespace Dravelin::Guide::GuideNotices {

inline const QString Unavailable = "راهنما در دسترس نیست؛ وضعیت ورود و اتصال را بررسی کنید.";
inline const QString AnotherAccount = "نشست حساب تغییر کرده است؛ راهنما را دوباره باز کنید.";

QString Of(const ApiError& error);

} // namespace Dravelin::Guide::GuideNotices
