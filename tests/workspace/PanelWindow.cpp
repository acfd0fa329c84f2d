#include "PanelWindow.h"

#include "NamedButton.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXBaseSlider.h"
#include "QVXColorButtonEx.h"
#include "QVXTLUndoManager.h"
#include "QVXTextEdit.h"
#include "RealInput.h"
#include "SubtitleBlock.h"
#include "TimelineBatch.h"
#include "TreeRange.h"

#include <QApplication>
#include <QButtonGroup>
#include <QColorDialog>
#include <QTest>
#include <QTimer>

PanelWindow::PanelWindow()
    : panel(new QSubtitleProEditorWgt(this))
    , view(panel->SubtitleProView())
    , undoManager(timeline->undoManager())
{
    timeline->setEmptyTrackHide(true);

    panel->setSubtitleProEditorCtrl(&ctrl);
    panel->setEnabled(false);
    view->resetEditorWgt();
    undoManager->setUndoStack(&stack);
    view->setUndoManager(undoManager);
    ctrl.setTimeLineWgt(timeline);

    QTrackManager *tracks = timeline->trackManager(false);
    connect(tracks, &QTrackManager::emitBlockSelectChange, this, &PanelWindow::selectionChanged);
    connect(tracks, &QTrackManager::emitBlockOperatedChange, &ctrl,
            &QSubtitleProEditorCtrl::OnCurBlockOperatedChange);
    connect(&ctrl, &QSubtitleProEditorCtrl::emitRefreshSubtitleData, timeline,
            [this](QMediaBlockChunk *block) {
                if (block)
                    timeline->refreshBlockData(block);
            });

    setGeometry(100, 100, 1041, 640);
    player->setGeometry(0, 0, 640, 360);
    control->setGeometry(0, 360, 640, 46);
    panel->setGeometry(665, 0, 376, 436);
    timeline->setGeometry(0, 440, 1041, 200);
}

PanelWindow::~PanelWindow()
{
    for (QTrackItemChunk *track : tracksOf(*timeline->trackManager(false)->trackChunks()))
        timeline->trackManager(false)->releaseTrackBlockChunk(track);
    delete player;
}

QImage PanelWindow::steadyPicture() const
{
    QImage before;
    QImage now = picture();
    do {
        before = now;
        QTest::qWait(300);
        now = picture();
    } while (now != before);
    return now;
}

QMediaBlockChunk *PanelWindow::addLine(const QBaseSubtitleInfo &line)
{
    undoManager->setUndoEnable(false);
    QMediaBlockChunk *block = addLineTo(timeline->addTrackItemChunk(TrackItemAny), line);
    timeline->refreshBlockData(block);
    undoManager->setUndoEnable(true);
    return block;
}

void PanelWindow::select(QMediaBlockChunk *block)
{
    const TimelineBatch batch(timeline->trackManager(false));
    timeline->trackViewView()->deSelectAllBlock();
    if (block)
        timeline->trackViewView()->selectBlock(block, true);
}

void PanelWindow::selectionChanged()
{
    QList<QMediaBlockChunk *> selected;
    timeline->trackManager(false)->getBlockChunkSelectList(selected, false);
    panel->setEnabled(selected.size() == 1);
    if (selected.size() == 1)
        ctrl.setCurSelectItme(selected.first());
    else
        view->resetEditorWgt();
}

QBaseSubtitleInfo &PanelWindow::lineOf(const QMediaBlockChunk *block)
{
    return *subtitleLine(block);
}

void PanelWindow::undo()
{
    view->finishEditing();
    const TimelineBatch batch(timeline->trackManager(false));
    stack.undo();
}

void PanelWindow::redo()
{
    view->finishEditing();
    const TimelineBatch batch(timeline->trackManager(false));
    stack.redo();
}

QAbstractButton *PanelWindow::alignment(int id) const
{
    return view->findChild<QButtonGroup *>()->button(id);
}

QVXTextEdit *PanelWindow::text() const
{
    return find<QVXTextEdit>(0);
}

QVXBaseButton *PanelWindow::button(const QString &name) const
{
    return buttonNamed<QVXBaseButton>(*panel, name);
}

void PanelWindow::pickColor(int button, const QColor &color)
{
    QTimer timer;
    connect(&timer, &QTimer::timeout, this, [&] {
        auto *dialog = qobject_cast<QColorDialog *>(QApplication::activeModalWidget());
        if (!dialog || !dialog->isActiveWindow())
            return;
        timer.stop();
        dialog->setCurrentColor(color);
        RealInput::key("Return");
    });
    timer.start(20);
    RealInput::click(find<QVXColorButtonEx>(button));
    QTRY_VERIFY(!timer.isActive() && !QApplication::activeModalWidget());
}

void PanelWindow::dragSlider(Percent index, int percent)
{
    auto *slider = find<QVXBaseSlider>(index);
    const auto place = [slider](double value) {  // the bar begins at 6 and ends 10 before the edge
        return QPoint(6 + qRound((slider->width() - 16) * value / 100), slider->height() / 2);
    };
    RealInput::moveTo(slider, place(slider->value()));
    RealInput::press();
    RealInput::moveTo(slider, place((slider->value() + percent) / 2));
    RealInput::moveTo(slider, place(percent));
    RealInput::release();
}

void PanelWindow::typeInto(QWidget *field, const QString &keys)
{
    RealInput::click(field, QPoint(12, field->height() / 2));
    RealInput::key("ctrl+a");
    type(keys);
}

QBaseSubtitleInfo makeLine(const QString &text, qint64 start, qint64 duration)
{
    QBaseSubtitleInfo line;
    line.text = text;
    line.startTime = start;
    line.duration = duration;
    return line;
}

QString contentOf(const QBaseSubtitleInfo &line)
{
    const auto hex = [](quint32 color) {
        return QString::number(color, 16);
    };
    const auto real = [](double value) {
        return QString::number(value, 'f', 5);
    };
    return QStringList{line.text,
                       line.fontFamily,
                       line.fontFile,
                       real(line.fontSize),
                       real(line.scaleX),
                       real(line.scaleY),
                       QString("%1%2%3").arg(line.bold).arg(line.italic).arg(line.underline),
                       hex(line.fontColor),
                       hex(line.outlineColor),
                       hex(line.backColor),
                       hex(line.boxColor),
                       real(line.outlineWidth),
                       QString("%1 %2").arg(line.useAlignment).arg(line.alignment),
                       real(line.marginH),
                       real(line.marginV),
                       real(line.posX),
                       real(line.posY),
                       real(line.measuredWidth),
                       real(line.measuredHeight),
                       QString::number(line.angle)}
        .join('|');
}

void PanelWindow::type(const QString &keys)
{
    for (const QString &key : keys.split(' '))
        RealInput::key(key);
}
