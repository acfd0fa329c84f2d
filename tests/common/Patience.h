#pragma once

#include <QTest>

// Included before every source of the tests. A state that has to come may take long on a busy
// machine: Qt's macros and functions give up after 5 seconds, these after 30.

#undef QTRY_VERIFY
#undef QTRY_VERIFY2
#undef QTRY_COMPARE
#define QTRY_VERIFY(expr) QTRY_VERIFY_WITH_TIMEOUT((expr), 30000)
#define QTRY_VERIFY2(expr, message) QTRY_VERIFY2_WITH_TIMEOUT((expr), (message), 30000)
#define QTRY_COMPARE(expr, expected) QTRY_COMPARE_WITH_TIMEOUT((expr), expected, 30000)
#define qWaitForWindowExposed(window) qWaitForWindowExposed(window, 30000)
#define qWaitForWindowActive(window) qWaitForWindowActive(window, 30000)
