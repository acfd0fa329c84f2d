#pragma once

#include <QPointer>

#include <functional>

class QVXTLUndoManager;

/// The time from the press of a mouse button on something to its release. A gesture computes its
/// changes from what it noted at the press, so nothing else may edit or select meanwhile. The rule
/// for all of them: whoever is about to do so calls `QVXTLUndoManager::finishGesture`, and the
/// gesture ends where it is, as at a release but without what a click does. `UndoBracket`,
/// `QTrackManager::trackOpeateChange` and the track view's selections make that call.
///
/// A member of whatever handles the mouse. There is one at a time. GUI thread only.
class HeldGesture
{
public:
    /// While one lives, edits and selections are the gesture's own and do not end it. To be put
    /// around the handling of each of its events.
    class Turn
    {
    public:
        explicit Turn(HeldGesture &gesture);
        ~Turn();

    private:
        Q_DISABLE_COPY(Turn)

        HeldGesture &m_gesture;
    };

    /// `finish` records what the gesture has changed and forgets it.
    explicit HeldGesture(std::function<void()> finish);
    ~HeldGesture();

    /// Finishes any other one first. `manager` may be null.
    void begin(QVXTLUndoManager *manager);
    /// Without `finish`. The manager has no current command afterwards.
    void end();
    bool isHeld() const { return m_held; }

    /// Runs `finish` and ends it; does nothing during its own turn.
    void finish();
    /// The release will go to another window. The same, but during its turn as soon as that ends.
    void loseMouse();

private:
    Q_DISABLE_COPY(HeldGesture)

    std::function<void()> m_finish;
    QPointer<QVXTLUndoManager> m_manager;
    bool m_held = false;
    bool m_mouseLost = false;
    int m_turns = 0;
};
