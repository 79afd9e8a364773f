#include "shop/MyShopItem.h"

#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(MyShopItem)

void MyShopItem::ConvertGemtoKey() {
    Toast::Show(
        "در حال حاضر تمام بخش‌های Dravelin رایگان شده و تبدیل الماس به کلید نیاز نمی‌باشد. عملیات تبدیل را متوقف کردیم.");
}

} // namespace Dravelin
