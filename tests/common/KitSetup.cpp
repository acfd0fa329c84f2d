#include "QTreeNode.h"
#include "QUiAnyUtiliy.h"
#include "RegisterTest.h"

namespace {

/// What the program does before its application object exists, tests with its widgets do, too.
void prepareKit()
{
    QUiAnyUtiliy::QDpiScaleInit();
    QTreeNode::useCorrectVersion(true);
}

const bool s_registered = [] {
    TestRegistry::preparations().push_back(prepareKit);
    return true;
}();

}  // namespace
