#pragma once

#include <QImage>
#include <QSize>
#include <QString>

#include <array>
#include <functional>

class QAbstractButton;

/// The pictures of a check box or radio button, its text beside them and the size that both need.
class CheckPictures
{
public:
    /// `owner` outlives this object. `plainSize` is what Qt asks for it without pictures.
    CheckPictures(QAbstractButton *owner, std::function<QSize()> plainSize);

    /// Pictures by Qt::CheckState. With `twoCell` each holds one for enabled and one for disabled.
    void load(const QString &unchecked, const QString &partiallyChecked, const QString &checked,
              bool twoCell);
    bool isLoaded() const { return !m_pictures[Qt::Checked][0].isNull(); }

    QSize sizeHint() const;
    /// Whether a click at this place is meant for the picture or the text.
    bool contains(const QPoint &position) const;
    void paint(Qt::CheckState state) const;

    /// After a change of pictures, text or font: the owner gets the size that it needs now, unless
    /// somebody gave it another one.
    void fitOwner();

private:
    QSize pictureSize() const;

    QAbstractButton *m_owner;
    std::function<QSize()> m_plainSize;
    std::array<std::array<QImage, 2>, 3> m_pictures;  // by check state; enabled, disabled
    bool m_twoCell = false;
    QSize m_fittingSize;  // of the owner before the next change
};
