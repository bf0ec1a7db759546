#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "items/factory_data.h"

namespace tundrel {

class Item;
class Worker;

/// One body of a human: a man's or a woman's, with a wardrobe for every kind.
class HumanObject : public engine::Component {
public:
    /// The shirt of Aunt Odette, who looks at a market as she does when she speaks. No wardrobe has so many others.
    static constexpr int OdettesDress = 100;

    void SkinHuman(const Worker& worker, const SkinningLabels& labels, HumanType humanType);
    void SkinBoss(int number);  ///< 1 to 10: each has clothes, shape and colours of his own

    std::string HumanEmployee, HumanEntertainment, HumanGreen, HumanPrestige, HumanOrdinary, HumanGolden,
        HumanProfessionalEmployee, HumanReynholmEmployee;  // sprite libraries
    std::vector<std::string> SkinParts;                    // take the colour of the skin
    engine::Ref<engine::Rig> Figure;
    int Holds = 0;  ///< something in the hand: 1 high, 2 low

private:
    void Hold(const std::string& shirt);
    void PutOn(const Item& product);
    void SkinOdette();
    const std::string* Wardrobe(HumanType humanType) const;

    BOOST_DESCRIBE_CLASS(HumanObject, (engine::Component),
                         (HumanEmployee, HumanEntertainment, HumanGreen, HumanPrestige, HumanOrdinary, HumanGolden,
                          HumanProfessionalEmployee, HumanReynholmEmployee, SkinParts, Figure),
                         (), ())
};

/// Steps one part of a body through the labels of a category, as an animation counts.
class AnimationResolver : public engine::Component {
public:
    std::string Part, Category;
    int AnimationIndex = -1;

    void ValidateIndex();  ///< called by the animation
    void SetAnimationIndex(int index);

private:
    void Created() override;

    int m_currentAppliedIndex = -1;
    engine::Ref<engine::Rig> m_figure;

    BOOST_DESCRIBE_CLASS(AnimationResolver, (engine::Component), (Part, Category, AnimationIndex), (), ())
};

}  // namespace tundrel
