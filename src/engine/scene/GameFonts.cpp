#include "engine/scene/GameFonts.h"

#include <QGuiApplication>

#include <fontconfig/fontconfig.h>

#include <span>

namespace Dravelin::GameFonts {

namespace {

constexpr const char* Families[] = {"Noto Sans Arabic UI", "Noto Sans",         "Noto Color Emoji",
                                    "Material Icons",      "Noto Sans Symbols", "Noto Sans Symbols2",
                                    "Noto Sans Math",      "Unifont",           "Unifont Upper"};

/// In fontconfig's own language. A packed font (WOFF) is unpacked anew whenever it is opened.
QByteArray Rules() {
    QByteArray accepted;
    for (const char* family : Families)
        for (const char* weight : {"regular", "bold"})
            accepted += QByteArray("<pattern><patelt name='family'><string>") + family +
                        "</string></patelt><patelt name='weight'><const>" + weight + "</const></patelt></pattern>";
    return "<fontconfig><selectfont><rejectfont><glob>*.woff*</glob><pattern/></rejectfont><acceptfont>" + accepted +
           "</acceptfont></selectfont></fontconfig>";
}

bool HasPersian(FcConfig* config) {
    const FcFontSet* fonts = FcConfigBuildFonts(config) ? FcConfigGetFonts(config, FcSetSystem) : nullptr;
    return fonts && std::ranges::any_of(std::span(fonts->fonts, fonts->nfont), [](const FcPattern* font) {
               FcChar8* family = nullptr;
               return FcPatternGetString(font, FC_FAMILY, 0, &family) == FcResultMatch &&
                      std::string_view(reinterpret_cast<const char*>(family)) == Families[0];
           });
}

} // namespace

void HideOthers() {
    FcConfig* const config = FcInitLoadConfig();
    // Where the game's own font is missing, one of the desktop's has to do.
    if (FcConfigParseAndLoadFromMemory(config, reinterpret_cast<const FcChar8*>(Rules().constData()), FcTrue) &&
        HasPersian(config))
        FcConfigSetCurrent(config);
    FcConfigDestroy(config);
}

void Use() {
    // Fields name the first family, and get the others with it.
    QFont::insertSubstitutions("Noto Sans Arabic UI", {"Noto Sans", "Noto Color Emoji"});
    QGuiApplication::setFont(QFont("Noto Sans Arabic UI"));
}

} // namespace Dravelin::GameFonts
