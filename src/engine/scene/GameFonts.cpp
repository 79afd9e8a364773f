#include "engine/scene/GameFonts.h"

#include <QGuiApplication>

#include <fontconfig/fontconfig.h>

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

} // namespace

void HideOthers() {
    FcConfig* const config = FcInitLoadConfig();
    if (FcConfigParseAndLoadFromMemory(config, reinterpret_cast<const FcChar8*>(Rules().constData()), FcTrue))
        FcConfigSetCurrent(config);
    FcConfigDestroy(config);
}

void Use() {
    // Fields name the first family, and get the others with it.
    QFont::insertSubstitutions("Noto Sans Arabic UI", {"Noto Sans", "Noto Color Emoji"});
    QGuiApplication::setFont(QFont("Noto Sans Arabic UI"));
}

} // namespace Dravelin::GameFonts
