#pragma once

/// The update service of the platform the program runs on. Here there is none: updates come with
/// the packages of the system. GUI thread only.
class QVXProjectPlatform
{
public:
    /// A check that the user asked for; tells the result.
    static void checkForUpdate();
    /// For a service that checks by itself. The user's choice is stored by the preferences.
    static void setAutoCheckUpdate(bool enable);
};
