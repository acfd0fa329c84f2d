#pragma once

#include <QFont>
#include <QMargins>
#include <QString>

/// Names and measures of the product that the kit serves. Filled once at start-up on the GUI
/// thread, before any other thread asks for paths or settings.
class QProjectConfig
{
public:
    /// Makes the configuration on first use.
    static QProjectConfig *getProjectConfig();
    /// Deletes it; the next use begins with an empty one. Paths and settings that are asked for
    /// afterwards are no longer the product's.
    static void releaseProjectConfig();

    void setCompanyName(const QString &name) { m_companyName = name; }
    QString companyName() const { return m_companyName; }

    void setProjectName(const QString &name) { m_projectName = name; }
    QString projectName() const { return m_projectName; }

    void setProjectShortName(const QString &name) { m_projectShortName = name; }
    QString projectShortName() const { return m_projectShortName; }

    void setVersionName(const QString &name) { m_versionName = name; }
    QString versionName() const { return m_versionName; }

    /// The same margin on all four sides of a window.
    void setTransparentMargins(int margin) { m_margins = {margin, margin, margin, margin}; }
    QMargins getTransparentMargins() const { return m_margins; }

    /// Heights of the title band and of the button band of dialogs.
    void setDlgTopAndBottom(int top, int bottom);
    int dlgTop() const { return m_dlgTop; }
    int dlgBottom() const { return m_dlgBottom; }

    void setFont(const QFont &font) { m_font = font; }
    QFont font() const { return m_font; }

private:
    QProjectConfig() = default;

    QString m_companyName;
    QString m_projectName;
    QString m_projectShortName;
    QString m_versionName;
    QMargins m_margins;
    int m_dlgTop = 22;
    int m_dlgBottom = 50;
    QFont m_font;
};
