#include "QSubtitleListDlg.h"

#include "AskMessageDlg.h"
#include "ClosingClick.h"
#include "DisabledUntilCalm.h"
#include "ProductColors.h"
#include "ProductInfo.h"
#include "QBaseSubtitleItemWgt.h"
#include "QInitCtrlStyle.h"
#include "QSubtitleListManager.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXMessageBox.h"
#include "QVXProjectPath.h"
#include "QVXScrollAreaWgt.h"
#include "QVXScrollBar.h"
#include "YesNoSetting.h"

#include <QApplication>
#include <QDesktopServices>
#include <QLayout>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <QUrl>
#include <QWindow>

#include <algorithm>

namespace {

constexpr int kRowHeight = 24;
constexpr int kHeightForRow = 26;
constexpr int kAboveRows = 70;
constexpr int kHeightWithoutRows = 80;
constexpr int kMostWidth = 256;
constexpr int kMostHeight = 300;

QSubtitleListManager *registry()
{
    return QSubtitleListManager::getSubtitleListManagerObject(nullptr);
}

}  // namespace

QSubtitleListDlg::QSubtitleListDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_website(new QVXBaseButton(this))
    , m_keepAll(new QVXCheckBox(this))
{
    setupUi(this);
    QInitCtrlStyle::InitBg2(this);
    setMinimumSize(0, 0);
    setBackgroundImage(QVXProjectPath::getResourcePath("image/Toolbar/bg_list.png"), false);
    setDlgTitle(tr("Subtitle"));
    setTitleRect({11, 1, 0, 24});
    setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    Init();
    setMaximumSize(kMostWidth, kMostHeight);
    const rectSize corner{30, 30};
    setGridViewInfo(corner, corner, corner, corner);
    setMoveTopHeight(0);
    resetControlLocation();
}

void QSubtitleListDlg::Init()
{
    m_website->setButtonImage(QVXProjectPath::getResourcePath("image/Toolbar/btn_website.png"),
                              true);
    m_website->setFocusPolicy(Qt::NoFocus);
    m_website->setAutoDefault(false);
    m_website->setToolTip(ProductInfo::subtitleSearchName());
    m_website->setEnabled(!ProductInfo::subtitleSearchAddress().isEmpty());
    QInitCtrlStyle::InitCheckBox(m_keepAll);
    m_keepAll->setText(tr("Keep all subtitle track(s)"));
    m_keepAll->setChecked(QSubtitleListManager::IsKeepAllSubtitle);
    InitArea();
    m_rowsAfterDeletion = new DisabledUntilCalm(*m_area);

    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this,
            &QSubtitleListDlg::takeKeyboardBack);
    connect(m_keepAll, &QVXCheckBox::clicked, registry(),
            &QSubtitleListManager::setKeepAllSubtitleList);
    connect(m_website, &QVXBaseButton::clicked, this, &QSubtitleListDlg::OnBtnWebsite);
}

void QSubtitleListDlg::InitArea()
{
    auto *bar = new QVXScrollBar(Qt::Vertical, m_area);
    QInitCtrlStyle::InitVxScrollBar(bar, 2);
    m_area->scrollArea()->setVerticalScrollBar(bar);
    QLayout *column = m_area->scrollArea()->widget()->layout();
    column->setSpacing(1);
    column->setContentsMargins(0, 5, 0, 5);
}

void QSubtitleListDlg::AddSubtitleItemWgt(QBaseSubtitleItemWgt *row)
{
    if (!row)
        return;
    row->setFixedHeight(kRowHeight);
    m_area->addItemWgt(row);
    row->show();
    m_rows.push_back(row);
    resetControlLocation();
    connect(row, &QBaseSubtitleItemWgt::emitChangeItemName, this,
            &QSubtitleListDlg::OnChangeItemName);
    connect(row, &QBaseSubtitleItemWgt::emitDeleteItem, this, &QSubtitleListDlg::OnDeleteItem);
    connect(row, &QBaseSubtitleItemWgt::emitSelectItem, this, &QSubtitleListDlg::OnSelectItem);
    connect(this, &QSubtitleListDlg::emitChangeNameFinish, row,
            &QBaseSubtitleItemWgt::finishChangeName);
}

void QSubtitleListDlg::setSliderPosition(int index)
{
    if (index >= 0 && index < static_cast<int>(m_rows.size()))
        m_area->scrollArea()->ensureWidgetVisible(m_rows[index], 0, kRowHeight);
}

void QSubtitleListDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_website->move(width() - 11 - m_website->width(), 13 - m_website->height() / 2);
    m_keepAll->move(21, 47 - m_keepAll->height() / 2);

    const int count = static_cast<int>(m_rows.size());
    const int rowsHeight = count > 0 ? count * kHeightForRow + 10 : 0;
    const int height = std::min(rowsHeight + kHeightWithoutRows, kMostHeight);
    m_area->setGeometry(1, kAboveRows, width() - 2, height - kHeightWithoutRows);
    setFixedHeight(height);
}

// Work on the lists

int QSubtitleListDlg::indexOfSender() const
{
    const auto row = std::find(m_rows.begin(), m_rows.end(), sender());
    return row == m_rows.end() ? -1 : static_cast<int>(row - m_rows.begin());
}

void QSubtitleListDlg::OnSelectItem()
{
    const int index = indexOfSender();
    new ClosingClick(this);
    close();
    if (index < 0)
        return;
    registry()->setCurItem(registry()->GetItem(m_rows[index]->getIndex()));
    emit emitSubtitleItemOperat(true);
}

void QSubtitleListDlg::OnDeleteItem()
{
    const int index = indexOfSender();
    if (index < 0)
        return;
    awaitKeyboard(false);
    m_isDeleting = true;
    if (isDeletionConfirmed(index))
        deleteList(index);
    m_isDeleting = false;
    if (m_rows.empty())
        close();
    else
        awaitKeyboard(true);
}

void QSubtitleListDlg::deleteList(int index)
{
    QBaseSubtitleItemWgt *row = m_rows[index];
    m_rows.erase(m_rows.begin() + index);
    row->hide();
    row->deleteLater();  // its own button is sending this

    const QSubtitleInfoList *current = registry()->getCurItem();
    const bool wasCurrent = current && current->getIndex() == index;
    registry()->DeleteItemAt(index);
    for (int i = index; i < static_cast<int>(m_rows.size()); ++i)
        m_rows[i]->setIndex(i);
    emit emitSubtitleItemOperat(wasCurrent);

    if (!m_rows.empty()) {
        resetControlLocation();
        emit emitSubtitleDelete();
        m_rowsAfterDeletion->begin();
    }
}

/// No undo brings a list back: while it has edits that no export has written, the question cannot
/// be switched off.
bool QSubtitleListDlg::isDeletionConfirmed(int index)
{
    QWidget *toolbar = parentWidget();
    QWidget *workspace = toolbar ? toolbar->parentWidget() : nullptr;
    const QString name =
        QInitCtrlStyle::InitStringLen(m_rows[index]->getName(), 115, Qt::ElideMiddle, 13);
    const QString question = tr("Are you sure to delete the subtitle track \"%1\"?").arg(name);
    const QSubtitleInfoList *list = registry()->GetItem(index);
    if (!list || !list->isEdited())
        return AskMessageDlg::isConfirmed(workspace, question, YesNoSettings::kAskBeforeListGoes,
                                          this);
    return QVXMessageBox::ShowMessage(workspace, question, QString(), QVXMessageBox::HelpIcon,
                                      QVXMessageBox::YesNoButtons | QVXMessageBox::YesLosesWork) ==
           QVXMessageBox::YesResult;
}

void QSubtitleListDlg::OnChangeItemName()
{
    const int index = indexOfSender();
    if (index < 0)
        return;
    const QString name = m_rows[index]->getName().trimmed();
    QSubtitleInfoList *list = registry()->GetItem(m_rows[index]->getIndex());
    if (name.isEmpty() || !list)
        return;
    list->setName(name);
    emit emitSubtitleItemOperat(false);
}

void QSubtitleListDlg::OnBtnWebsite()
{
    QDesktopServices::openUrl(QUrl(ProductInfo::subtitleSearchAddress()));
}

// The keyboard

/// After a question most window managers give the keyboard back to this window, some to the main
/// window. Until it is here, no deactivation tells that the user goes elsewhere.
void QSubtitleListDlg::awaitKeyboard(bool isAwaited)
{
    m_isKeyboardAwaited = isAwaited;
    if (isAwaited) {
        qApp->installEventFilter(this);
        takeKeyboardBack(QGuiApplication::focusWindow());
    } else {
        qApp->removeEventFilter(this);
    }
}

/// Asks for it only when another window of the program has got it. Earlier the window manager would
/// take it away again, and without any such window the user may be in another program.
void QSubtitleListDlg::takeKeyboardBack(const QWindow *owner)
{
    if (!m_isKeyboardAwaited || !owner)
        return;
    if (owner == windowHandle())
        awaitKeyboard(false);
    else
        activateWindow();
}

void QSubtitleListDlg::leave()
{
    awaitKeyboard(false);
    emit emitChangeNameFinish();
    close();
}

// Events

bool QSubtitleListDlg::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress && watched->isWidgetType() &&
        static_cast<QWidget *>(watched)->window() != this)
        leave();
    return QVXStandardDialog::eventFilter(watched, event);
}

bool QSubtitleListDlg::event(QEvent *event)
{
    if (event->type() == QEvent::WindowDeactivate && !m_isDeleting) {
        leave();
        return true;
    }
    // As in any open list, no key is a shortcut.
    if (event->type() == QEvent::ShortcutOverride) {
        event->accept();
        return true;
    }
    return QVXStandardDialog::event(event);
}

void QSubtitleListDlg::mousePressEvent(QMouseEvent *event)
{
    QVXStandardDialog::mousePressEvent(event);
    if (event->button() == Qt::LeftButton)
        emit emitChangeNameFinish();
}

void QSubtitleListDlg::paintEvent(QPaintEvent *event)
{
    QVXStandardDialog::paintEvent(event);
    QPainter painter(this);
    painter.fillRect(1, 66, width() - 2, 1, ProductColors::kDialogRule);
}
