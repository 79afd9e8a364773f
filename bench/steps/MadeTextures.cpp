#include "bench/steps/MadeTextures.h"

#include <dlfcn.h>
#include <private/qrhi_p.h>

namespace {

int count = 0;
double bytes = 0;

} // namespace

/// Stands before Qt's own, which it calls. Qt Quick makes every texture here, whatever it draws with.
QRhiTexture* QRhi::newTexture(QRhiTexture::Format format, const QSize& size, int samples, QRhiTexture::Flags flags) {
    using Make = QRhiTexture* (*)(QRhi*, QRhiTexture::Format, const QSize&, int, QRhiTexture::Flags);
    static const Make make = reinterpret_cast<Make>(
        dlsym(RTLD_NEXT, "_ZN4QRhi10newTextureEN11QRhiTexture6FormatERK5QSizei6QFlagsINS0_4FlagEE"));
    const double pixels = double(size.width()) * size.height();
    const bool isColoured = format == QRhiTexture::RGBA8 || format == QRhiTexture::BGRA8;
    ++count;
    bytes += pixels * (isColoured ? 4 : 1) * (flags.testFlag(QRhiTexture::MipMapped) ? 4.0 / 3 : 1);
    return make(this, format, size, samples, flags);
}

namespace Dravelin {

int MadeTextures::Count() {
    return count;
}

double MadeTextures::Megabytes() {
    return bytes / 1e6;
}

} // namespace Dravelin
