#pragma once

#include <QObject>
#include <QPointer>

class QMediaBlockChunk;
class QMediaRefreshObjectCreator;
class QVXTimeLineWgt;

/// Gives every block that is put on a track its audio refresh object, if the application has set a
/// creator, and repaints the tracks when one has loaded. GUI thread.
class QMediaDataRefresh : public QObject
{
    Q_OBJECT

public:
    explicit QMediaDataRefresh(QObject *parent = nullptr);
    ~QMediaDataRefresh() override;

    /// With `owns` the creator is deleted when it is replaced and with this object.
    void setRefreshObjectCreator(QMediaRefreshObjectCreator *creator, bool owns);
    QMediaRefreshObjectCreator *refreshObjectCreator() const;
    void setTimelineWgt(QVXTimeLineWgt *timeline);

    void creatRefreshObject(QMediaBlockChunk *chunk);
    /// Stops listening; the object stays with the block.
    void removeRefreshObject(QMediaBlockChunk *chunk);

public slots:
    void AudioDataFinishRefresh(QMediaBlockChunk *chunk);

private:
    bool m_ownsCreator = false;
    QMediaRefreshObjectCreator *m_creator = nullptr;
    QPointer<QVXTimeLineWgt> m_timeline;
};
