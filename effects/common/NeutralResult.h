#pragma once

#include <new>

/// What `work` returns, or null, 0 or false when memory ran out in it: no exception may reach a
/// caller outside the program.
template <class Work>
auto neutralWithoutMemory(Work work) -> decltype(work())
{
    try {
        return work();
    } catch (const std::bad_alloc &) {
        return decltype(work())();
    }
}
