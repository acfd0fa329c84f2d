#pragma once

#include <QObject>

class QMediaBlockChunk;
class QMenu;
class QPoint;
class QTLMenuManager;
class QTimeSignInfo;
class QTrackItemChunk;
class QTransitionBridgeChunk;

/// Lets the application replace the context menus of a timeline. A hook returns the menu to open,
/// or null; for speed sections and markers the manager's own menu opens then. Entries may be
/// connected to the manager's slots, which act on the place where the menu was opened. The last
/// argument is always null.
class QTLMenuManagerDelegate : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// Null until the manager has taken this object.
    QTLMenuManager *tlMenuManager() const { return m_manager; }
    void setTLMenuManager(QTLMenuManager *manager) { m_manager = manager; }

    virtual QMenu *showMenu(const QPoint &point, QTrackItemChunk *track, QMediaBlockChunk *block,
                            void *reserved);
    virtual QMenu *showHeaderMenu(const QPoint &point, QTrackItemChunk *track, void *reserved);
    virtual QMenu *showTransitionMenu(const QPoint &point, QTransitionBridgeChunk *bridge,
                                      void *reserved);
    virtual QMenu *showSpeedMenuState(const QPoint &point, QMediaBlockChunk *block,
                                      qint64 startTime, qint64 srcDuration, qint64 speedDuration,
                                      void *reserved);
    virtual QMenu *showMediaSignMenuState(const QPoint &point, QMediaBlockChunk *block,
                                          QTimeSignInfo *sign, void *reserved);

private:
    QTLMenuManager *m_manager = nullptr;  // not owned
};
