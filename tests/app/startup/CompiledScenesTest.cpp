#include "app/startup/CompiledScenes.h"
#include "core/Files.h"
#include "tests/support/SceneTest.h"

#include <QStandardPaths>

namespace Dravelin {
namespace {

using CompiledScenes = SceneTest;

TEST_F(CompiledScenes, OfThisBuildAreKeptAndOfOthersForgotten) {
    constexpr auto Folder = "QML_DISK_CACHE_PATH";
    qputenv("XDG_CACHE_HOME", dataFolder.path().toUtf8());
    const auto restore = qScopeGuard([] {
        qunsetenv("XDG_CACHE_HOME");
        qunsetenv(Folder);
    });
    const QString cache = QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/qmlcache/";
    const QString others = cache + "another build/scene.qmlc";
    ASSERT_TRUE(ReplaceFile(others, "compiled"));

    KeepCompiledScenes();
    EXPECT_FALSE(QFile::exists(others));
    const QString own = qEnvironmentVariable(Folder) + "/scene.qmlc";
    ASSERT_TRUE(own.startsWith(cache)) << "The linker has given this program no id.";
    ASSERT_TRUE(ReplaceFile(own, "compiled"));
    KeepCompiledScenes();
    EXPECT_TRUE(QFile::exists(own));
}

} // namespace
} // namespace Dravelin
