#pragma once

/// The user's language as a bibliographic code of ISO 639-2, such as "ger"; null when the
/// environment names none that is known.
const char *LocaleLanguageCode();
