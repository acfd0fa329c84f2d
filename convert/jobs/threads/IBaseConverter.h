#pragma once

class QBaseConvertController;

/// Runs the job that a controller describes.
class IBaseConverter
{
public:
    virtual bool startConvert(QBaseConvertController *controller) = 0;
    virtual bool stopConvert() = 0;
    virtual bool pauseConvert() = 0;
    virtual bool continueConvert() = 0;
    virtual ~IBaseConverter() = default;
};
