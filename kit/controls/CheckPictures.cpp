#include "CheckPictures.h"

#include "KeyboardFocus.h"
#include "QBaseImageDraw.h"

#include <QAbstractButton>
#include <QPainter>
#include <QStyle>
#include <QStyleOption>

#include <algorithm>

namespace {

constexpr int kGap = 5;  // between picture and text
constexpr double kDisabledOpacity = 0.4;

}  // namespace

CheckPictures::CheckPictures(QAbstractButton *owner, std::function<QSize()> plainSize)
    : m_owner(owner)
    , m_plainSize(std::move(plainSize))
{
}

void CheckPictures::load(const QString &unchecked, const QString &partiallyChecked,
                         const QString &checked, bool twoCell)
{
    const std::array<QString, 3> files{unchecked, partiallyChecked, checked};
    m_twoCell = twoCell;
    for (int state = 0; state < 3; ++state) {
        // A missing file leaves the former picture.
        const QImage image = files[state].isEmpty() ? QImage() : QImage(files[state]);
        if (image.isNull() && !files[state].isEmpty())
            continue;
        const int cells = twoCell ? 2 : 1;
        m_pictures[state] = {QBaseImageDraw::cellImage(image, 0, cells),
                             QBaseImageDraw::cellImage(image, cells - 1, cells)};
    }
    fitOwner();
    m_owner->update();
}

QSize CheckPictures::pictureSize() const
{
    return m_pictures[Qt::Checked][0].size() / 2;
}

QSize CheckPictures::sizeHint() const
{
    if (!isLoaded())
        return m_plainSize();
    QSize size = pictureSize();
    if (!m_owner->text().isEmpty()) {
        const QSize text = m_owner->fontMetrics().size(Qt::TextShowMnemonic, m_owner->text());
        size = QSize(size.width() + kGap + text.width(), std::max(size.height(), text.height()));
    }
    return size;
}

bool CheckPictures::contains(const QPoint &position) const
{
    return m_owner->rect().contains(position) && position.x() < sizeHint().width();
}

void CheckPictures::paint(Qt::CheckState state) const
{
    QPainter painter(m_owner);
    const bool enabled = m_owner->isEnabled();
    const QSize size = pictureSize();
    const QRect place(QPoint(0, (m_owner->height() - size.height()) / 2), size);
    painter.setOpacity(enabled || m_twoCell ? 1.0 : kDisabledOpacity);
    const auto &pictures =
        m_pictures[state][0].isNull() ? m_pictures[Qt::Unchecked] : m_pictures[state];
    QBaseImageDraw::drawBtnImageBg(painter, place, pictures[enabled ? 0 : 1], false);
    painter.setOpacity(1.0);

    const QRect textPlace = m_owner->rect().adjusted(size.width() + kGap, 0, 0, 0);
    painter.setPen(m_owner->palette().color(QPalette::WindowText));
    painter.drawText(textPlace, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextShowMnemonic,
                     m_owner->fontMetrics().elidedText(m_owner->text(), Qt::ElideRight,
                                                       textPlace.width(), Qt::TextShowMnemonic));

    if (!KeyboardFocus::isShown(*m_owner))
        return;
    if (m_owner->text().isEmpty()) {
        // That of the style is too faint on a picture.
        painter.setPen(m_owner->palette().color(QPalette::Highlight));
        painter.drawRect(place.adjusted(0, 0, -1, -1));
    } else {
        QStyleOptionFocusRect option;
        option.initFrom(m_owner);
        const int width = std::min(sizeHint().width(), m_owner->width());
        const int height = std::min(sizeHint().height() + 2, m_owner->height());
        option.rect = QRect(size.width() + 2, (m_owner->height() - height) / 2,
                            width - size.width() - 2, height);
        m_owner->style()->drawPrimitive(QStyle::PE_FrameFocusRect, &option, &painter, m_owner);
    }
}

void CheckPictures::fitOwner()
{
    const QSize before = m_fittingSize;
    m_fittingSize = sizeHint();
    m_owner->updateGeometry();
    if (isLoaded() && (!m_owner->testAttribute(Qt::WA_Resized) || m_owner->size() == before))
        m_owner->resize(m_fittingSize);
}
