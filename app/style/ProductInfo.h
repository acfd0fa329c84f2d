#pragma once

#include <QString>
#include <QUrl>

/// What the product is called and where its pages are. An empty address switches off whatever
/// would open it.
namespace ProductInfo {

inline QString company()
{
    return QStringLiteral("Quorvale");
}

inline QString name()
{
    return QStringLiteral("Quorvale Subtitle Editor");
}

inline QString shortName()
{
    return QStringLiteral("Subtitle Editor");
}

inline QString version()
{
    return QStringLiteral("1.0.0");
}

/// The maker's site, with "https://" and without a "/" at the end. There is none yet.
inline QString homeAddress()
{
    return QString();
}

/// A page of this product on the maker's site: "home" or "help".
inline QUrl pageAddress(const QString &site, const QString &pageType)
{
    const int productNumber = 1001;
    return QUrl(site + QStringLiteral("/api/product/redirect?pid=%1&page_type=%2")
                           .arg(productNumber)
                           .arg(pageType));
}

/// Where users look for subtitle files on the web.
inline QString subtitleSearchAddress()
{
    return QStringLiteral("https://www.opensubtitles.org");
}

inline QString subtitleSearchName()
{
    return QStringLiteral("OpenSubtitles");
}

}  // namespace ProductInfo
