#include "guide/client/GuideNotices.h"

namespace Dravelin::Guide {

QString GuideNotices::Of(const ApiError& error) {
    switch (error.HttpStatus) {
    case 401: return "نشست معتبر نیست؛ دوباره وارد حساب شوید.";
    case 403: return "اجازه مشاهده این محتوا را ندارید.";
    case 404: return "این محتوا پیدا نشد یا دیگر در دسترس نیست.";
    default: return "دریافت اطلاعات انجام نشد؛ دوباره تلاش کنید.";
    }
}

} // namespace Dravelin::Guide
