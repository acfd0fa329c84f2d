#pragma once

#include "SharedHandle.h"

#include <atomic>

/// An object made with `new` that several hold. Its maker has the first reference.
class CountedObject
{
public:
    CountedObject() = default;
    CountedObject(const CountedObject &) = delete;
    CountedObject &operator=(const CountedObject &) = delete;
    virtual ~CountedObject() = default;

    /// Both answer the new count. The last `release` deletes the object.
    int addRef() { return ++m_references; }
    int release()
    {
        const int left = --m_references;
        if (left == 0)
            delete this;
        return left;
    }

private:
    std::atomic<int> m_references{1};
};

template <class T>
T *shareCounted(T *object)
{
    object->addRef();
    return object;
}

inline void releaseCounted(CountedObject *object)
{
    object->release();
}

template <class T>
using CountedHandle = SharedHandle<T, shareCounted<T>, releaseCounted>;
