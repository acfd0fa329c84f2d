#pragma once

#include "QVXWidget.h"

#include <QStringList>

class QLabel;
class QVXBaseButton;

/// Stands in the place of player and timeline while no video is open: a button to open one, and
/// an area that takes dropped files.
class QImportFileMainWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QImportFileMainWgt(QWidget *parent = nullptr);

    /// The files dropped last, in their order. They may be of any kind.
    QStringList getFileList() const { return m_droppedFiles; }

    void retranslateUi();
    void resetControlLocation() override;

signals:
    void emitImportMediaFile();
    void emitDragMediaFile();

protected:
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    void init();

    QLabel *m_hint;
    QVXBaseButton *m_import;
    QStringList m_droppedFiles;
};
