#pragma once

#include <QObject>

#include <functional>
#include <vector>

/// The test classes of one program, in the order of their registration.
class TestRegistry
{
public:
    struct Entry
    {
        const char *name;
        const char *labels;
        std::function<QObject *()> create;
    };

    static std::vector<Entry> &entries();

    /// Run before the application object is made, for what the program itself does there.
    static std::vector<void (*)()> &preparations();
};

/// A static object of this type makes `T` a test of the program it is linked into. `labels` are
/// separated by blanks: "asan" and "tsan" run the class under that sanitizer, too. Those that read
/// input from outside, share objects between owners or count in raw memory gain from it; what only
/// draws or repeats another class does not. "slow" classes are begun first.
template <class T>
class RegisterTest
{
public:
    explicit RegisterTest(const char *labels = "")
    {
        TestRegistry::entries().push_back({T::staticMetaObject.className(), labels, [] {
                                               return new T;
                                           }});
    }
};
