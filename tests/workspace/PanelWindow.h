#pragma once

#include "PlayerAndTimeline.h"

#include "QBaseSubtitleInfo.h"
#include "QSubtitleProEditorCtrl.h"
#include "QSubtitleProEditorView.h"
#include "QSubtitleProEditorWgt.h"

#include <QImage>
#include <QUndoStack>
#include <QWidget>

class QAbstractButton;
class QMediaBlockChunk;
class QVXBaseButton;
class QVXTLUndoManager;
class QVXTextEdit;

/// Times in milliseconds.
QBaseSubtitleInfo makeLine(const QString &text, qint64 start = 0, qint64 duration = 3000);
/// Everything that a line holds but its box image.
QString contentOf(const QBaseSubtitleInfo &line);

/// Player, property panel and timeline, joined as the workspace joins them.
class PanelWindow : public PlayerAndTimeline
{
public:
    PanelWindow();
    ~PanelWindow() override;

    /// The picture, once everything that was changed shows.
    QImage steadyPicture() const;

    /// On a track of its own.
    QMediaBlockChunk *addLine(const QBaseSubtitleInfo &line);
    /// Selects nothing else. Null for none at all.
    void select(QMediaBlockChunk *block);
    static QBaseSubtitleInfo &lineOf(const QMediaBlockChunk *block);

    void undo();
    void redo();

    // Controls of the panel, used with mouse and keys.
    enum Percent { FontAlpha = 0, BgAlpha = 1, Margin = 2 };  // sliders and the fields beside them
    enum List { Family = 0, Size = 1, Outline = 2 };
    /// By its text or tool tip.
    QVXBaseButton *button(const QString &name) const;
    QAbstractButton *alignment(int id) const;
    QVXTextEdit *text() const;
    void pickColor(int button, const QColor &color);
    void dragSlider(Percent slider, int percent);
    /// Into a field, in place of its text. Keys are separated by blanks.
    void typeInto(QWidget *field, const QString &keys);
    static void type(const QString &keys);

    template <class Control>
    Control *find(int index) const
    {
        return view->findChildren<Control *>()[index];
    }

    QSubtitleProEditorWgt *panel;
    QSubtitleProEditorView *view;
    QSubtitleProEditorCtrl ctrl;
    QUndoStack stack;
    QVXTLUndoManager *undoManager;

private:
    void selectionChanged();
};
