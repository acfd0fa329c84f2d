#pragma once

#include <exception>

/// Runs a call of the C interface. One that fails for lack of memory or threads gives `otherwise`;
/// nothing is thrown into the caller.
template <class Result, class Call>
Result guarded(Result otherwise, Call call)
{
    try {
        return call();
    } catch (const std::exception &) {
        return otherwise;
    }
}
