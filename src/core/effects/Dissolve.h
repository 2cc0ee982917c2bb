#pragma once
#include "core/effects/Snowfall.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

// A sprite that dissolves in two seconds. The last step isn't shown: a trace of it stays. No shipped template has one so far.
class ShaderTest : public Component {
public:
    float amount = 0;                  // 0 whole .. 1 gone
    FIELDS(amount)
    void started() override;

private:
    Task dissolve();
};

// The loading screen. It survives the change of scenes, fills its bar, and dissolves under snow once all is there.
// It goes by real time: a scene that begins paused is not left covered.
class LoodingDissolve : public Control {
public:
    float speed = 1;                   // 1: gone in 1.2 s, 2: in half of that
    void SetLodingSlider(float sliderValue);           // 0..1: how much is loaded; from 0.98 on it dissolves
    static void dismiss();                             // the one that is there goes at once
    static bool isThere() { return bool(current); }    // true until it has wholly dissolved

    static void fields(auto& self, auto&& field) {
        field("speed", self.speed);
        field("slider_loding", self.slider_loding);
        field("FowrdImg", self.FowrdImg);
        field("weather", self.weather);
        field("2DSpritCloud", self.cloud);
        field("visualEffect_xue", self.visualEffect_xue);
        field("visualEffect_xueXiePiao", self.visualEffect_xueXiePiao);
    }
    void started() override;
    void frame() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    Task dissolve();
    Ref<Slider> slider_loding;
    static inline Ref<LoodingDissolve> current;
    Ref<Object> FowrdImg;              // shown in front until it dissolves
    Ref<Group> weather;                // cloud and snow, which come as it dissolves
    Ref<Image> cloud;                  // thickens as it dissolves
    Ref<Snowfall> visualEffect_xue, visualEffect_xueXiePiao;  // snow, and snow in the wind
    bool isStartDissplve = false;      // the bar is full
    bool isStart = false;              // it dissolves
    float value = 0;                   // how far: from 0 to 1.2, then it is gone
};
