#pragma once

#include "QBaseSubtitleInfo.h"
#include "QVXWidget.h"
#include "SubtitlePro.h"
#include "VXTLMediaTimeInfo.h"

#include <QPointer>
#include <QTime>

#include <array>
#include <functional>
#include <optional>

class QButtonGroup;
class QComboBoxEx;
class QLabel;
class QMediaBlockChunk;
class QSubtitleProEditorCtrl;
class QUndoCommand;
class QUndoStack;
class QVXBaseButton;
class QVXBaseSlider;
class QVXColorButtonEx;
class QVXDateTimeEdit;
class QVXDoubleSpinBox;
class QVXTLUndoManager;
class QVXTextEdit;

/// Shows the properties of one subtitle line and lets the user change them. The line follows every
/// keystroke and every move of a slider; a finished action (a click, a choice, a drag, a field that
/// is left) is one undo step. GUI thread only.
class QSubtitleProEditorView : public QVXWidget
{
    Q_OBJECT

public:
    explicit QSubtitleProEditorView(QWidget *parent = nullptr);
    ~QSubtitleProEditorView() override;

    void setSubtitleProEditorCtrl(QSubtitleProEditorCtrl *ctrl);
    void setUndoManager(QVXTLUndoManager *manager);
    /// From a widget of the same window the Tab key is to lead to the text, and back to the times.
    void setTabStopBeforeText(QWidget *widget);

    /// Whether the user is typing into one of the fields.
    bool hasEditorFoucus() const;
    /// False for an alignment outside 1 to 9.
    bool setCurPositionBtn(int align, double marginPercent, bool useAlign);

    // For the undo steps: they change the line of any block, and the view if it shows that line.
    void setCurSubtitlePro(QMediaBlockChunk *bkChunk, SubtitlePro pro);
    /// Also gives it a free place, in fractions of the picture.
    void setCurSubtitlePro(QMediaBlockChunk *bkChunk, SubtitlePro pro, double x, double y);
    void restoreSubtitleLine(QMediaBlockChunk *bkChunk, const QBaseSubtitleInfo &line);

public slots:
    /// Makes an undo step of what the user has begun to type. Call it before undo, redo, split and
    /// whatever else changes the line or the stack: the focus may still be in a field, and nothing
    /// can be pushed while the stack runs a command.
    void finishEditing();

    void InitSubtieleCtrlWgt(SubtitlePro pro);
    void resetEditorWgt();
    void OnEditStartTimeChange(qint64 time);  // microseconds
    void OnEditEndTimeChange(qint64 time);
    /// Puts the keyboard focus into the text, all of it selected.
    void OnSelectedEditText();

signals:
    void emitOnPlayPause();
    /// The controller's copy of the properties has changed.
    void emitSubtitleChange();
    /// A typed time has moved the whole line away from `start` to `end`, in microseconds.
    void emitLineMoved(qint64 start, qint64 end);

protected:
    bool event(QEvent *event) override;
    bool focusNextPrevChild(bool next) override;
    void mousePressEvent(QMouseEvent *event) override;
    void resetControlLocation() override;

private slots:
    // From the controls; those that serve several ask for the sender.
    void subtitleTextChange(const QString &text);
    void textEditEnd();
    void OnBtnFontStyle();
    void OnBtnSubtitleColor();
    void OnSubtitleCmb(int index);
    void cmbEditFinished();
    void OnRadioPosition(int id);
    void OnSubtitleSliderStart(QMouseEvent *event);
    void OnSubtitleSlider(double value);
    void OnSubtitleSliderEnd(QMouseEvent *event);
    void OnSubtitleDbSpinBox(double value);
    void OnSubTitleDbSpinBoxEnd();
    void subtitleTimeChange(QTime time);
    void OnTimeEditFinish();

private:
    /// What the user has begun to change and not yet finished.
    struct PropertyEdit
    {
        const QWidget *control;
        QString name;  // of the undo step
        QMediaBlockChunk *block;
        QBaseSubtitleInfo line;  // as it was before
        SubtitlePro pro;         // the same as the panel showed it
    };
    struct TimeEdit
    {
        const QVXDateTimeEdit *field;
        QMediaBlockChunk *block;
        VXTLMediaTimeInfo before;
        VXTLMediaTimeInfo base;  // the typed time is applied to these
    };

    void InitTimeEdits();
    void InitTextEdit();
    void InitFontControls();
    void InitOutlineControls();
    void InitBackgroundControls();
    void InitPositionControls();
    void InitNumberBox(QComboBoxEx *box, int minimum, int maximum);
    void retranslateUi();

    void InitConnections();

    QMediaBlockChunk *currentBlock() const;
    SubtitlePro currentPro() const;
    /// What a list shows for these properties.
    QString shownText(const QComboBoxEx *box, const SubtitlePro &pro) const;
    QString editedText() const;
    void showText(const QString &text);
    void showOpacity(const SubtitlePro &pro);
    void showTime(QVXDateTimeEdit *field, qint64 time);

    void takeListText(const QComboBoxEx *box, const QString &text, const QString &name);
    void takeNumberOf(QComboBoxEx *box);
    /// `control` is a slider or a spin box; the one beside it follows.
    void changePercent(const QObject *control, double percent);
    void fontOpacityChange(double percent);
    void backgroundOpacityChange(double percent);
    void marginChange(double percent);

    /// So that the next digit replaces the number and does not join it.
    void selectFocusedNumber();

    void readFocusedField();
    void pushPendingSteps();
    void forgetTyping();
    /// Remembers the line, unless the same control has already begun to change it.
    void beginPropertyEdit(const QWidget *control, const QString &name);
    void endPropertyEdit(bool evenUnchanged = false);
    /// A whole step: remembers the line, lets `change` set its properties and finishes.
    void editAtOnce(const QWidget *control, const QString &name,
                    const std::function<void(QSubtitleProEditorCtrl &)> &change);
    /// What a time typed into `field` is applied to: the times that the line had when the keyboard
    /// came there.
    VXTLMediaTimeInfo timesBeforeTyping(const QVXDateTimeEdit &field,
                                        const QMediaBlockChunk &block) const;
    void restoreTimes(QMediaBlockChunk *block, const VXTLMediaTimeInfo &times);
    QUndoStack *undoStack() const;
    void pushStep(QUndoCommand *step, const QString &text) const;
    void applyToLine(QMediaBlockChunk *block, const std::function<void()> &change);

    QPointer<QSubtitleProEditorCtrl> m_ctrl;
    QPointer<QVXTLUndoManager> m_undoManager;

    // In the order of the tab key.
    QLabel *m_lblDuration;
    QVXDateTimeEdit *m_startTimeEdit;
    QLabel *m_lblTilde;
    QVXDateTimeEdit *m_endTimeEdit;
    QVXTextEdit *m_textEdit;
    QLabel *m_lblFont;
    QVXColorButtonEx *m_fontColorBtn;
    QComboBoxEx *m_fontFamilyCmb;
    QComboBoxEx *m_fontSizeCmb;
    QVXBaseButton *m_boldBtn;
    QVXBaseButton *m_italicBtn;
    QVXBaseButton *m_underlineBtn;
    QLabel *m_lblOutline;
    QVXColorButtonEx *m_outlineColorBtn;
    QComboBoxEx *m_outlineSizeCmb;
    QLabel *m_lblFontOpacity;
    QVXBaseSlider *m_fontAlphaSlider;
    QVXDoubleSpinBox *m_fontAlphaSpin;
    QLabel *m_lblBackground;
    QVXColorButtonEx *m_bgColorBtn;
    QLabel *m_lblBgOpacity;
    QVXBaseSlider *m_bgAlphaSlider;
    QVXDoubleSpinBox *m_bgAlphaSpin;
    QLabel *m_lblPosition;
    QVXWidget *m_positionWgt;
    QButtonGroup *m_positionGroup;                    // ids 1 to 9
    std::array<QVXBaseButton *, 9> m_positionBtns{};  // as on the numeric keypad
    QVXBaseSlider *m_marginSlider;
    QVXDoubleSpinBox *m_marginSpin;

    bool m_filling = false;    // the program sets the controls, not the user
    bool m_applying = false;   // the undo stack runs a command
    quint64 m_shownBlock = 0;  // identity of the block whose text is shown
    std::optional<PropertyEdit> m_propertyEdit;
    std::optional<TimeEdit> m_timeEdit;
    int m_timeVisit = 0;  // another one whenever the keyboard goes elsewhere in the program
};
