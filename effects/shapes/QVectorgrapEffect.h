#pragma once

#include "IVectorgraphEff.h"
#include "QBaseRectImageDraw.h"
#include "VectorEffectInfo.h"

#include <array>
#include <vector>

/// The shape of one row of `VectorEffectInfo`. It keeps its image while only the text's place
/// changes.
class QVectorgrapEffect : public IVectorgraphEff
{
public:
    explicit QVectorgrapEffect(VectorEffType type = VectorEffType::Rectangle);

    bool setImageGeometry(double x, double y, double width, double height) override;
    bool getImageGeometry(double &x, double &y, double &width, double &height) override;
    bool SetParam(const char *name, double value) override;
    unsigned char *ProcessImage() override;
    int ImageDataLength() override;
    double GetParam(const char *name) override;

    /// Binds the row of the type and takes its defaults. Without a row the object draws nothing.
    void Init();
    /// The number of parameters when there is none of this name.
    int GetParamIndex(const char *name) const;
    double GetParamValue(const char *name) const;
    void ReleaseDst();

    /// Whether size and parameters are those of the last `ProcessImage`.
    bool isCompareSame() const;
    /// In pixels.
    int getLineWidth() const;
    /// Gives pen and brush, of which either may be null, the look that the parameters describe.
    void InitDraw(QPen *pen, QBrush *brush, bool &gradient) const;
    void saveImageData(QImage *image);

    // The draw operations.
    void NormalEffect() { ReleaseDst(); }
    void RectangleEffect();
    void RoundedRectEffect();
    void CloudEffect();
    void FlowerEffect();
    void Bubble1Effect();
    void Bubble2Effect();
    void Arrow1Effect();
    void Arrow2Effect();
    void Arrow3Effect();
    void Arrow4Effect();
    void Arrow5Effect();
    void Arrow6Effect();

private:
    using Values = std::array<double, kMostVectorParams>;

    /// Half a line, rounded up: where the middle of the pen runs.
    int halfLine() const { return (getLineWidth() + 1) / 2; }
    void draw(QBaseRectImageDraw &&drawer, int outlineAmount, int fillAmount);

    V_EFFECT::vEffectRect m_rect;
    V_EFFECT::vEffectRect m_previousRect;
    QRectF m_imageRect;
    std::vector<unsigned char> m_file;
    VectorEffType m_type;
    const VectorEffInfo *m_row = nullptr;
    Values m_values{};  // in the order of the row's descriptors
    Values m_previousValues{};
};

bool equalDoubleEff(double a, double b);
