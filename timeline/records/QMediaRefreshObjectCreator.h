#pragma once

class QBaseAudioRefreshObject;
class QMediaBlockChunk;

/// Makes the audio refresh object of a block. The application derives from it; the base makes none.
class QMediaRefreshObjectCreator
{
public:
    virtual ~QMediaRefreshObjectCreator() = default;

    virtual QBaseAudioRefreshObject *createMediaRefreshObject(QMediaBlockChunk *)
    {
        return nullptr;
    }
};
