// How the editor's timeline looks and what of it the editor uses.
#include "MediaSuffixes.h"
#include "ProductColors.h"
#include "QAuxiliaryLineDelegate.h"
#include "QInitCtrlStyle.h"
#include "QMainWidget.h"
#include "QTLAudioDelegate.h"
#include "QTLMenuManager.h"
#include "QTLMenuManagerDel.h"
#include "QTLMotionDelegate.h"
#include "QTLPlayControl.h"
#include "QTLTestMediaBkDelegateConrol.h"
#include "QTLToolAreaWgt.h"
#include "QTLToolBarWgt.h"
#include "QTimeSignView.h"
#include "QTimeTickView.h"
#include "QTrackBlockDelegate.h"
#include "QTrackDelegate.h"
#include "QTrackHeaderControl.h"
#include "QTrackHeaderView.h"
#include "QTrackView.h"
#include "QVXBaseSlider.h"
#include "QVXMenu.h"
#include "QVXProjectPath.h"
#include "QVXScrollBar.h"
#include "QVXStyleButton.h"
#include "QVXTimeLineWgt.h"
#include "SubTiTleInfoTransform.h"
#include "SubtitleBlock.h"
#include "TimelineColors.h"

#include <QApplication>

#include <initializer_list>

namespace {

constexpr int kScrollBarPx = 12;
constexpr int kRowHeight = 31;

struct RoleColor
{
    QPalette::ColorGroup group;
    QPalette::ColorRole role;
    QColor color;
};

/// For widgets as well as for the painters of the timeline.
template <class Painted>
void setColors(Painted *painted, std::initializer_list<RoleColor> colors)
{
    QPalette palette = painted->palette();
    for (const RoleColor &entry : colors)
        palette.setColor(entry.group, entry.role, entry.color);
    painted->setPalette(palette);
}

QVXScrollBar *makeScrollBar(Qt::Orientation orientation)
{
    auto *bar = new QVXScrollBar(orientation);
    if (orientation == Qt::Vertical)
        bar->setFixedWidth(kScrollBarPx);
    else
        bar->setFixedHeight(kScrollBarPx);
    QInitCtrlStyle::InitVxScrollBar(bar, 3);
    return bar;
}

/// The text of the block's line, with lines that are not too wide.
QString ToolTipMediaStringCallback(QMediaBlockChunk *block)
{
    if (!block)
        return QString();
    const QBaseSubtitleInfo *subtitle = subtitleLine(block);
    if (!subtitle)
        return QString::fromStdString(block->getBlockName());
    constexpr int kLongText = 31;
    constexpr int kWidthPx = 350;
    QFont font = QApplication::font();
    font.setPixelSize(11);
    const QFontMetrics metrics(font);
    QStringList lines = subtitle->text.split(QLatin1Char('\n'));
    for (QString &line : lines) {
        if (line.size() >= kLongText)
            line = QInitCtrlStyle::ProcessingText(metrics, line, kWidthPx);
    }
    return lines.join(QLatin1Char('\n'));
}

/// Without an image the button is not shown.
void initHeaderButton(QTrackHeaderView &header, QTrackHeaderView::standardBtnType type,
                      const QString &text, const char *image = nullptr)
{
    QVXStyleButton *button = header.styleButton(type);
    button->setText(text);
    button->setToolTip(text);
    button->setShow(image != nullptr);
    if (image)
        button->setButtonImage(QVXProjectPath::getResourcePath(image), QString(), false);
}

}  // namespace

void QMainWidget::InitTimeLineView()
{
    QTLBasePrivateCommonApi::setEitdSpeedEnable(true);
    m_timeline = new QVXTimeLineWgt(0, this);
    setColors(m_timeline, {{QPalette::All, QPalette::Window, Qt::white}});
    m_timeline->setVerticalScrollBar(makeScrollBar(Qt::Vertical));
    m_timeline->setHorizontalScrollBar(makeScrollBar(Qt::Horizontal));
    m_timeline->setEmptyTrackHide(true);

    InitTrackView();
    InitTickView();
    InitTrackHeaderView();
    InitTrackMenu();
    InitSignView();

    auto *toolArea = new QTLToolAreaWgt;
    m_timeline->setToolAreaWidget(toolArea);
    connect(toolArea, &QTLToolAreaWgt::emitOnBtnAddTrack, this, &QMainWidget::OnActAddTrack);
    m_timeline->setHeaderWidth(30);

    m_timeline->auxiliaryLineDelegate()->setPlayLineColor(Qt::red);
    m_timeline->playControl()->setPlayBtnImage(
        QVXProjectPath::getResourcePath("image/Editor/pro_head.png"), true);
    // The keys belong to the menus.
    m_timeline->setTLShortcutEnabled(false);
}

void QMainWidget::InitTrackView()
{
    QTrackView *view = trackView();
    view->setdragDirEnable(false);
    view->setDragFileFormat(QLatin1String(MediaSuffixes::kVideo) +
                            QLatin1String(MediaSuffixes::kAudio) +
                            QLatin1String(MediaSuffixes::kPicture));
    view->setBackgroundColor(Qt::white);
    view->setUiToolTipMediaStringCb(ToolTipMediaStringCallback);
    view->setBlockMagnetEable(false);
    view->setRightAppendEnable(false);

    QTrackDelegate *rows = view->trackDelegate();
    rows->setFrameWidth(2);
    rows->setFrameSelectWidth(4);
    rows->setFrameRoundWidth(4);
    rows->setBgColor(Qt::white, Qt::white);
    setColors(rows, {{QPalette::Active, QPalette::Window, Qt::white},
                     {QPalette::Disabled, QPalette::Window, Qt::white},
                     {QPalette::Inactive, QPalette::Window, QColor(255, 255, 255, 0)},
                     {QPalette::All, QPalette::Link, QColor(244, 244, 244)}});
    InitBlockPainter();
}

void QMainWidget::InitBlockPainter()
{
    QTrackBlockDelegate *blocks = trackView()->trackDelegate()->trackBlockDelegate();
    blocks->setIconDrawType(QTrackBlockDelegate::IconFilled);
    setColors(blocks, {{QPalette::Active, QPalette::Window, QColor(243, 250, 255)},
                       {QPalette::Active, QPalette::Link, ProductColors::kBlue},
                       {QPalette::Inactive, QPalette::Link, ProductColors::kLightBlue},
                       {QPalette::Active, QPalette::WindowText, TimelineColors::kText},
                       {QPalette::Active, QPalette::Shadow, TimelineColors::kText},
                       {QPalette::Active, QPalette::Highlight, TimelineColors::kText}});
    QFont font = trackView()->font();
    blocks->setFont(font);

    font.setPixelSize(12);
    blocks->motionDelegate()->setFont(font);
    blocks->motionDelegate()->setMotionButtonImage(
        QVXProjectPath::getResourcePath("image/btn_motion.png"));

    QTrackBlockDrawAttribute attribute = blocks->drawAttribute();
    attribute.iconRect = QRect(0, -1, -1, 60);
    attribute.iconRatioHeight = 2.0;
    attribute.iconRatioWidth = 3.0;
    attribute.reverseIcon = QImage(QVXProjectPath::getResourcePath("image/reverse.png"));
    blocks->setDrawAttribute(attribute);

    m_blockColors = std::make_unique<QTLTestMediaBkDelegateConrol>();
    blocks->setDelegateControl(m_blockColors.get());

    QTLAudioDelegate *sound = blocks->audioDelegate();
    setColors(sound, {{QPalette::Active, QPalette::Window, QColor(0, 0, 0, 100)},
                      {QPalette::Active, QPalette::Link, QColor(45, 159, 140)},
                      {QPalette::Inactive, QPalette::LinkVisited, QColor(33, 124, 89)},
                      {QPalette::Active, QPalette::LinkVisited, QColor(30, 251, 212)},
                      {QPalette::Active, QPalette::Mid, QColor(22, 164, 161, 153)},
                      {QPalette::Active, QPalette::Button, QColor(205, 205, 205)},
                      {QPalette::Active, QPalette::Shadow, QColor(64, 66, 68)}});
    QTLAudioDrawAttribute soundAttribute = sound->audioDrawAttribute();
    soundAttribute.fadeFill = false;
    sound->setAudioDrawAttribute(soundAttribute);
}

void QMainWidget::InitTickView()
{
    QTimeTickView *axis = ruler();
    m_timeline->setTickViewHeight(kRowHeight);
    setColors(axis, {{QPalette::Active, QPalette::Window, Qt::white},
                     {QPalette::Active, QPalette::WindowText, QColor(102, 102, 102)},
                     {QPalette::All, QPalette::Link, TimelineColors::kRule}});
    QInitCtrlStyle::InitFont(axis, 12);
    axis->setDefaultTickPixel(200);
    axis->setDefaultTickTime(20000000);
    connect(axis, &QTimeTickView::emitBeginMoveChange, this, &QMainWidget::beginMoveChange);
    connect(axis, &QTimeTickView::emitMoveChange, this, &QMainWidget::tickMoveChange);
}

void QMainWidget::InitTrackHeaderView()
{
    QTrackHeaderView *header = trackView()->trackHeaderView();
    auto *colors = new QTrackHeaderControl;
    header->setTrackHeaderControl(colors);
    colors->release();

    header->show();
    header->setDefaultSectionSize(kRowHeight);
    header->setMinAndMaxHeight(kRowHeight, 3 * kRowHeight);
    QFont font = header->font();
    font.setFamily(QStringLiteral("Tahoma"));
    font.setPixelSize(12);
    header->setFont(font);
    setColors(header, {{QPalette::All, QPalette::Text, QColor(240, 240, 240)},
                       {QPalette::All, QPalette::Window, Qt::white},
                       {QPalette::All, QPalette::Link, TimelineColors::kRule}});
    header->setBgColor(ProductColors::kBar, ProductColors::kBar);

    initHeaderButton(*header, QTrackHeaderView::HideButton, tr("Hide Track"),
                     "image/Toolbar/btn_hide_track.png");
    initHeaderButton(*header, QTrackHeaderView::ShowButton, tr("Show Track"),
                     "image/Toolbar/btn_show_track.png");
    initHeaderButton(*header, QTrackHeaderView::LockButton, QStringLiteral("Track Locked"));
    initHeaderButton(*header, QTrackHeaderView::UnlockButton, QStringLiteral("Track unLocked"));
    header->setTrackNameShow(false);
    header->setIndexTagShow(false);
    header->setEditTrackNameEnable(false);
    header->setButtonRight(10);
    header->setBtnLayout(false);
}

void QMainWidget::InitTrackMenu()
{
    m_contextMenus = std::make_unique<QTLMenuManagerDel>(m_timeline);
    m_timeline->menuManager()->setMenuDelegate(m_contextMenus.get());
    for (QVXMenu *menu : m_timeline->menuManager()->trackMenus())
        QInitCtrlStyle::InitVxMenu(menu);

    const auto onEntry = [this](void (QTLMenuManagerDel::*signal)(), void (QMainWidget::*slot)()) {
        connect(m_contextMenus.get(), signal, this, slot);
    };
    onEntry(&QTLMenuManagerDel::OnActCreateBkChunk, &QMainWidget::OnActionNewSubtitle);
    onEntry(&QTLMenuManagerDel::OnActPreviousBkChunk, &QMainWidget::OnActionPreSubtitle);
    onEntry(&QTLMenuManagerDel::OnActNextBkChunk, &QMainWidget::OnActionNextSubtitle);
    onEntry(&QTLMenuManagerDel::OnActFindBkChunk, &QMainWidget::OnActionSearch);
    onEntry(&QTLMenuManagerDel::OnActApplyAllTrack, &QMainWidget::OnSutitleApplyToAll);
    onEntry(&QTLMenuManagerDel::OnActApplyCurTrack, &QMainWidget::OnSutitleApplyToTrack);
    onEntry(&QTLMenuManagerDel::OnDelectThisTrack, &QMainWidget::OnDelectThisTrack);
    onEntry(&QTLMenuManagerDel::OnActRemoveAllESubtitle, &QMainWidget::OnActRemoveAllESubtitle);
}

void QMainWidget::InitSignView()
{
    QTimeSignView *signs = m_timeline->timeSignView();
    signs->setShowSingLine(true);
    signs->setSignBtnImage(QVXProjectPath::getResourcePath("image/btn_sign.png"));
    QInitCtrlStyle::InitVxMenu(signs->mainMenu());
    connect(signs, &QTimeSignView::emitEditSign, this, &QMainWidget::OnEditSign);
}

void QMainWidget::beginMoveChange()
{
    m_zoomValue = m_timelineToolbar->SliderScale()->value();
    m_zoomRatio = ruler()->getScaleRatio();
}

/// Zooms in until a new subtitle line is wide enough to be seen and taken.
void QMainWidget::InitBkChunkPixel()
{
    constexpr double kEnoughPx = 40.0;
    const double width =
        SubTiTleInfoTransform::getCommomDuration() / 1000.0 * ruler()->getScaleSecondPixel();
    if (width < kEnoughPx)
        setZoomRatio(ruler()->getScaleRatio() * kEnoughPx / width);
}
