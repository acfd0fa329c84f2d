#pragma once

#include <QObject>

class QDomDocument;
class QVXShortcutCombined;

/// Reads and writes lists of shortcuts: one element for each, with the attributes "id", "shortcut"
/// ("modifiers*key", decimal), "describe" and "keyboard". The last two are for readers of the file.
class QVXShortcutXmlConfig : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// A new list for `releaseCombined`. Null when there is no such file; what does not parse reads
    /// as an empty list.
    [[nodiscard]] static QVXShortcutCombined *analysisXml(const QString &path);
    /// Deletes the list with its items; null is ignored.
    static void releaseCombined(QVXShortcutCombined *list);
    /// False when the file cannot be opened. One that does not parse gives an empty document and a
    /// warning, and stays as it is.
    static bool isValidFile(const QString &path, QDomDocument &document);

    /// Replaces the file. With `useTemp` it gets the shortcuts as edited.
    static void saveShortcutItem(const QString &path, const QVXShortcutCombined *list,
                                 bool useTemp);
    /// A failure leaves the old file and is only warned about.
    static void SaveXml(const QString &path, const QDomDocument &document);
};
