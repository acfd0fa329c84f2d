#include "RegisterTest.h"

// What the program does before its application object exists, tests with its widgets do, too.
