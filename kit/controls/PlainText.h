#pragma once

#include <QString>
#include <QTextDocument>

/// Texts of the user's, such as the names of lists and files, for controls that look for marks in
/// what they show. Labels have `Qt::PlainText` for it.
namespace PlainText {

/// For buttons, menu entries and tabs, where "&" marks a key.
inline QString onButton(QString text)
{
    return text.replace(QLatin1Char('&'), QLatin1String("&&"));
}

/// Tool tips take "<b>" for bold type, and then all lines for one paragraph.
inline QString inToolTip(const QString &text)
{
    return Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text;
}

}  // namespace PlainText
