#pragma once

#include "QVXStandardDialog.h"

#include <QPixmap>

class QLabel;

/// The program's icon, name and version, and a link to the maker's site.
class QVXAboutDlg : public QVXStandardDialog
{
    Q_OBJECT

public:
    explicit QVXAboutDlg(QWidget *parent = nullptr);

    /// An empty address hides the link.
    void setHomeUrl(const QString &url);
    /// The product's colour for texts.
    static void setLabelStyle(QLabel &label);

    void resetControlLocation() override;

public slots:
    /// Opens the home address, whatever the link says.
    void OnClickHome(QString link);

protected:
    virtual void Init();
    virtual void InitCtrl();

    void paintEvent(QPaintEvent *event) override;

private:
    QLabel *m_title;
    QLabel *m_version;
    QLabel *m_visit;
    QLabel *m_link;
    QPixmap m_icon;
    QPixmap m_shownIcon;  // in the size and density of the screen
    QString m_homeUrl;
};
