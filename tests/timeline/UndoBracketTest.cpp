#include "UndoBracket.h"
#include "QVXTLUndoManager.h"
#include "RecordCommand.h"
#include "RegisterTest.h"
#include "UndoPause.h"
#include "VXTLBaseUndoCommand.h"

#include <QLoggingCategory>
#include <QTest>

namespace {

/// Adds one to a number that the caller has raised already.
class CountCommand : public VXTLBaseUndoCommand
{
public:
    CountCommand(int *number, QUndoCommand *parent)
        : VXTLBaseUndoCommand(parent)
        , m_number(number)
    {
    }
    void undo() override { --*m_number; }
    void redo() override
    {
        if (canRedo())
            ++*m_number;
    }

private:
    int *m_number;
};

}  // namespace

class UndoBracketTest : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void recordsOnlyInsideBracket();
    void warnsOnlyOfEventsOpenedTwice();
    void switchChangesInsideBracket_data();
    void switchChangesInsideBracket();
    void stackIsClearedInsideBracket();
    void stackIsReplacedInsideBracket();
    void currentCommandDiesWithStack();
    void childrenOfGestureReplayWithIt();
    void ownStackGoesAdoptedStays();
    void commandLogHasASwitchOfItsOwn();

private:
    void count()
    {
        ++m_number;
        pushCommand<CountCommand>(m_manager.get(), &m_number);
    }

    QUndoStack m_stack;
    std::unique_ptr<QVXTLUndoManager> m_manager;
    int m_number = 0;
};

void UndoBracketTest::init()
{
    m_stack.clear();
    m_manager = std::make_unique<QVXTLUndoManager>();
    m_manager->setUndoStack(&m_stack);
    m_number = 0;
}

void UndoBracketTest::recordsOnlyInsideBracket()
{
    count();
    QCOMPARE(m_stack.count(), 0);
    {
        const UndoBracket outer(m_manager.get(), "outer");
        {
            const UndoBracket inner(m_manager.get(), "inner");
        }
        count();
        const UndoPause pause(m_manager.get());
        count();
    }
    QCOMPARE(m_stack.count(), 1);
    QVERIFY(!m_manager->isBeginUndoEvents());
    m_stack.undo();
    QCOMPARE(m_number, 2);
    m_stack.redo();
    QCOMPARE(m_number, 3);
}

// Brackets nest in ordinary use: a new line may need a new track.
void UndoBracketTest::warnsOnlyOfEventsOpenedTwice()
{
    static int s_warnings;
    s_warnings = 0;
    const QtMessageHandler handler = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext &, const QString &) { ++s_warnings; });
    {
        const UndoBracket outer(m_manager.get(), "outer");
        const UndoBracket inner(m_manager.get(), "inner");
        const UndoBracket events(m_manager.get(), "events", false);
    }
    qInstallMessageHandler(handler);
    QCOMPARE(s_warnings, 0);

    m_manager->beginUndoEvents("first");
    QTest::ignoreMessage(QtWarningMsg, "QVXTLUndoManager: beginUndoEvents mismatching, "
                                       "old name:first,new:second");
    m_manager->beginUndoEvents("second");
    m_manager->endUndoEvents();
    QVERIFY(m_manager->isBeginUndoEvents());
    m_manager->endUndoEvents();
    QVERIFY(!m_manager->isBeginUndoEvents());
}

void UndoBracketTest::switchChangesInsideBracket_data()
{
    QTest::addColumn<bool>("before");
    QTest::newRow("off while open") << true;
    QTest::newRow("on while not opened") << false;
}

// A macro left open would make the stack refuse undo for good; one closed too often would close
// that of another action.
void UndoBracketTest::switchChangesInsideBracket()
{
    QFETCH(bool, before);
    m_manager->setUndoEnable(before);
    {
        const UndoBracket bracket(m_manager.get(), "switched");
        m_manager->setUndoEnable(!before);
    }
    m_manager->setUndoEnable(true);
    QVERIFY(!m_manager->isBeginUndoEvents());
    {
        const UndoBracket bracket(m_manager.get(), "next");
        count();
    }
    QVERIFY(m_stack.canUndo());
    m_stack.undo();
    QCOMPARE(m_number, 0);
}

void UndoBracketTest::stackIsClearedInsideBracket()
{
    {
        const UndoBracket bracket(m_manager.get(), "load");
        count();
        m_stack.clear();
        count();
    }
    QVERIFY(!m_manager->isBeginUndoEvents());
    QCOMPARE(m_stack.count(), 1);
    m_stack.undo();
    QCOMPARE(m_number, 1);
    // An undone command on the stack must not look like an open macro.
    m_stack.redo();
    {
        const UndoBracket bracket(m_manager.get(), "load");
        m_stack.clear();
        count();
        m_stack.undo();
    }
    QVERIFY(m_stack.canRedo());
}

void UndoBracketTest::stackIsReplacedInsideBracket()
{
    QUndoStack other;
    {
        const UndoBracket bracket(m_manager.get(), "open");
        m_manager->setUndoStack(&other);
        count();
    }
    QVERIFY(m_stack.canUndo());
    QVERIFY(other.canUndo());
    m_manager.reset();
}

void UndoBracketTest::currentCommandDiesWithStack()
{
    m_stack.push(new CountCommand(&m_number, nullptr));
    m_manager->setCurrtCommand(const_cast<QUndoCommand *>(m_stack.command(0)));
    QCOMPARE(m_manager->currtCommand(), m_stack.command(0));
    m_stack.clear();
    QVERIFY(!m_manager->currtCommand());

    // What is recorded now stands by itself instead of below a deleted command.
    const UndoBracket bracket(m_manager.get(), "after", false);
    nestCommand<CountCommand>(m_manager.get(), &m_number);
    QCOMPARE(m_stack.count(), 1);
}

void UndoBracketTest::childrenOfGestureReplayWithIt()
{
    m_number = 2;
    m_stack.push(new CountCommand(&m_number, nullptr));
    m_manager->setCurrtCommand(const_cast<QUndoCommand *>(m_stack.command(0)));
    {
        const UndoBracket bracket(m_manager.get(), "gesture", false);
        nestCommand<CountCommand>(m_manager.get(), &m_number);
    }
    QCOMPARE(m_stack.count(), 1);
    auto *child = const_cast<QUndoCommand *>(m_stack.command(0)->child(0));
    child->undo();
    QCOMPARE(m_number, 1);
    child->redo();
    QCOMPARE(m_number, 2);
}

void UndoBracketTest::ownStackGoesAdoptedStays()
{
    auto manager = std::make_unique<QVXTLUndoManager>();
    const QPointer<QUndoStack> own = manager->undoStack();
    QPointer<QUndoStack> adopted = new QUndoStack(this);
    manager->setUndoStack(adopted);
    QVERIFY(!own);
    manager.reset();
    QVERIFY(adopted);
}

void UndoBracketTest::commandLogHasASwitchOfItsOwn()
{
    static QStringList s_lines;
    const QtMessageHandler usual = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext &, const QString &line) { s_lines << line; });
    QLoggingCategory::setFilterRules("default.debug=false");
    PrintCommands("before");
    VXTLBaseUndoCommand::commandsLogcatEnable(true);
    PrintCommands("while on");
    VXTLBaseUndoCommand::commandsLogcatEnable(false);
    QLoggingCategory::setFilterRules({});
    qInstallMessageHandler(usual);
    QCOMPARE(s_lines, QStringList("while on"));
}

static const RegisterTest<UndoBracketTest> s_registered("asan");

#include "UndoBracketTest.moc"
