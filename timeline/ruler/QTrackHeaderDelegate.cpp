#include "QTrackHeaderDelegate.h"

#include "QTrackHeaderView.h"

#include <QLineEdit>

namespace {

constexpr int kEditorMarginPx = 2;

}  // namespace

QTrackHeaderDelegate::QTrackHeaderDelegate(QTrackHeaderView *header)
    : QStyledItemDelegate(header)
    , m_header(header)
{
}

QWidget *QTrackHeaderDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &,
                                            const QModelIndex &index) const
{
    if (!m_header->editTrackNameEnable() || !m_header->ordinaryTrackAt(index.row()))
        return nullptr;
    auto *editor = new QLineEdit(parent);
    QPalette colors = editor->palette();
    colors.setColor(QPalette::Text, Qt::black);
    editor->setPalette(colors);
    connect(editor, &QLineEdit::editingFinished, this, &QTrackHeaderDelegate::commitAndCloseEditor);
    return editor;
}

void QTrackHeaderDelegate::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    static_cast<QLineEdit *>(editor)->setText(m_header->trackName(index.row()));
}

void QTrackHeaderDelegate::setModelData(QWidget *editor, QAbstractItemModel *,
                                        const QModelIndex &index) const
{
    emit emitChangeName(index, static_cast<QLineEdit *>(editor)->text());
}

void QTrackHeaderDelegate::updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &,
                                                const QModelIndex &index) const
{
    const QRect text = m_header->logicalTextRect(index.row());
    const QRect section = m_header->visualRect(index);
    const int height = text.height() + kEditorMarginPx;
    editor->setGeometry(text.left(), section.top() + (section.height() - height) / 2, text.width(),
                        height);
}

void QTrackHeaderDelegate::commitAndCloseEditor()
{
    auto *editor = qobject_cast<QWidget *>(sender());
    emit commitData(editor);
    emit closeEditor(editor);
}
