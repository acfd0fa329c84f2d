#pragma once

#include <QtGlobal>

#include <memory>

class QBaseAudioRefreshObject;
class QMediaBlockChunk;

/// Volume and fades of one block. Times in microseconds.
class QTLAudioController
{
public:
    explicit QTLAudioController(QMediaBlockChunk *);
    virtual ~QTLAudioController();

    // With `pressed`, the value that `savePressValue` noted when a drag began.
    void setAudioVolume(double volume) { m_now.volume = volume; }
    double getAudioVolume(bool pressed) const { return pressed ? m_press.volume : m_now.volume; }
    void setFadeInTime(qint64 time) { m_now.fadeIn = time; }
    qint64 getFadeInTime(bool pressed) const { return pressed ? m_press.fadeIn : m_now.fadeIn; }
    void setFadeOutTime(qint64 time) { m_now.fadeOut = time; }
    qint64 getFadeOutTime(bool pressed) const { return pressed ? m_press.fadeOut : m_now.fadeOut; }
    void savePressValue() { m_press = m_now; }

    void setAudioMute(bool mute) { m_mute = mute; }
    bool getAudioMute() const { return m_mute; }
    void setActiveVolume(bool active) { m_activeVolume = active; }
    bool getActiveVolume() const { return m_activeVolume; }
    void setFadeShow(bool show) { m_fadeShow = show; }
    bool getFadeShow() const { return m_fadeShow; }

    /// Loads the waveform of the block. The controller owns it.
    void setMediaRefreshObject(QBaseAudioRefreshObject *object);
    QBaseAudioRefreshObject *getMediaRefreshObject() const { return m_refreshObject.get(); }

private:
    struct Values
    {
        double volume = 0.5;
        qint64 fadeIn = 0;
        qint64 fadeOut = 0;
    };

    Values m_now;
    Values m_press;
    bool m_mute = false;
    bool m_activeVolume = false;
    bool m_fadeShow = false;
    std::unique_ptr<QBaseAudioRefreshObject> m_refreshObject;
};
