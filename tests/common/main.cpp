#include "RegisterTest.h"

#include <QApplication>
#include <QTest>

#include <cstdio>
#include <cstring>
#include <memory>

#ifdef __SANITIZE_THREAD__
/// What these libraries do inside is out of the sanitizer's sight, so it would take their
/// hand-overs between threads for races.
extern "C" const char *__tsan_default_suppressions()
{
    return "called_from_lib:libQt5Core.so.5\n"
           "called_from_lib:libQt5Test.so.5\n"
           "called_from_lib:libglib-2.0.so.0\n"
           "called_from_lib:libavcodec.so\n"
           "called_from_lib:libavfilter.so\n"
           "called_from_lib:libavformat.so\n"
           "called_from_lib:libavutil.so\n"
           "called_from_lib:libpulse.so.0\n"
           "called_from_lib:libpulsecommon\n"
           "called_from_lib:libswresample.so\n"
           "called_from_lib:libswscale.so\n";
}
#endif

std::vector<TestRegistry::Entry> &TestRegistry::entries()
{
    static std::vector<Entry> entries;
    return entries;
}

std::vector<void (*)()> &TestRegistry::preparations()
{
    static std::vector<void (*)()> preparations;
    return preparations;
}

/// `test_x --list` names the classes, `test_x Class [options of Qt Test]` runs one.
int main(int argc, char **argv)
{
    if (argc < 2) {
        std::fprintf(stderr, "usage: %s --list | Class [options]\n", argv[0]);
        return 2;
    }
    const char *wanted = argv[1];
    if (std::strcmp(wanted, "--list") == 0) {
        for (const TestRegistry::Entry &entry : TestRegistry::entries())
            std::printf("%s%s%s\n", entry.name, *entry.labels ? " " : "", entry.labels);
        return 0;
    }
    for (const TestRegistry::Entry &entry : TestRegistry::entries()) {
        if (std::strcmp(entry.name, wanted) != 0)
            continue;
        for (void (*prepare)() : TestRegistry::preparations())
            prepare();
        argv[1] = argv[0];
        QApplication application(argc, argv);
        const std::unique_ptr<QObject> test(entry.create());
        return QTest::qExec(test.get(), argc - 1, argv + 1);
    }
    std::fprintf(stderr, "%s: no test class %s\n", argv[0], wanted);
    return 2;
}
