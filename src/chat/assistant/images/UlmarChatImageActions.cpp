#include "chat/assistant/images/UlmarChatImageActions.h"

#include "core/Log.h"
#include "engine/scene/Stage.h"

namespace Dravelin::Assistant::UlmarChatImageActions {

namespace {

constexpr qsizetype LongestName = 64;

/// Belongs to the stage, which may close before the phone has answered.
QPointer<QObject> running;

QString TextOf(PictureOutcome outcome) {
    switch (outcome) {
    case PictureOutcome::Saved: return "تصویر ذخیره شد.";
    case PictureOutcome::Shared: return "اشتراک‌گذاری تصویر انجام شد.";
    case PictureOutcome::ShareOpened:
        return "پنجرهٔ اشتراک‌گذاری باز شد؛ برنامهٔ مقصد را انتخاب کنید.";
    case PictureOutcome::Cancelled: return "عملیات لغو شد.";
    case PictureOutcome::NotPermitted: return "اجازهٔ ذخیرهٔ تصویر داده نشد؛ دسترسی را از تنظیمات دستگاه فعال کنید.";
    case PictureOutcome::Unsupported:
        return "این امکان در دستگاه شما پشتیبانی نمی‌شود.";
    case PictureOutcome::Failed: break;
    }
    return "انجام عملیات تصویر ممکن نشد. دوباره امتحان کنید.";
}

bool NeedsPermission() {
    const int level = Platform::Current().device->SdkLevel();
    return level >= 23 && level <= 28 && !Platform::Current().permissions->HasStorage();
}

/// Begins an operation, whose outcome any thread may tell. Nothing when it is refused.
IPictures::Finished Begin(const QByteArray& png, const Completed& completed) {
    if (png.size() > MaximumPngBytes || !png.startsWith("\x89PNG\r\n\x1a\n")) {
        completed(false, "دادهٔ تصویر برای این کار معتبر نیست.");
        return {};
    }
    if (running) {
        completed(false, "لطفاً ابتدا عملیات قبلی تصویر را تمام کنید.");
        return {};
    }
    running = new QObject(&Stage::Current());
    return [completed, operation = running](PictureOutcome outcome) {
        MainThread::Post([=] {
            if (!operation)
                return;
            delete operation;
            completed(int(outcome) > 0, TextOf(outcome));
        });
    };
}

void RunOrFail(const IPictures::Finished& finished, const Action& action) {
    try {
        action();
    } catch (const std::exception&) {
        Log::CurrentError("picture");
        finished(PictureOutcome::Failed);
    }
}

} // namespace

void Save(const QByteArray& png, const QString& fileName, Completed completed) {
    const IPictures::Finished finished = Begin(png, completed);
    if (!finished)
        return;
    const Action save = [=, name = NormalizeFileName(fileName)] {
        RunOrFail(finished, [&] { Platform::Current().pictures->Save(png, name, finished); });
    };
    if (!NeedsPermission())
        return save();
    Platform::Current().permissions->RequestStorage([=](PermissionAnswer answer) {
        answer == PermissionAnswer::Granted ? save() : finished(PictureOutcome::NotPermitted);
    });
}

void Share(const QByteArray& png, const QString& fileName, Completed completed) {
    if (const IPictures::Finished finished = Begin(png, completed))
        RunOrFail(finished, [&] { Platform::Current().pictures->Share(png, NormalizeFileName(fileName), finished); });
}

QString NormalizeFileName(const QString& suggested) {
    QString name = suggested;
    for (const char* suffix : {".png", ".jpg", ".jpeg"})
        if (name.endsWith(QLatin1String(suffix), Qt::CaseInsensitive)) {
            name.chop(qsizetype(qstrlen(suffix)));
            break;
        }
    name.removeIf([](QChar character) {
        return character.unicode() > 'z' || !(character.isLetterOrNumber() || character == '_' || character == '-');
    });
    return (name.isEmpty() ? "UlmarChat-image" : name.first(std::min(name.size(), LongestName))) + ".png";
}

} // namespace Dravelin::Assistant::UlmarChatImageActions
