#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "gallery.h"
#include "stage.h"

using namespace engine;

namespace {

/// Things wobble, and the one that was tapped last is the chosen one.
class GalleryThings : public Component {
    void Created() override {
        for (Object* item : m_rarity->Children())
            item->Get<Button>()->OnClick.Add(*this, [this, item = Ref<Object>(item)] {
                for (Object* other : m_rarity->Children()) other->Find("Ring")->SetActive(other == item.Get());
                Tween::ShakeRotation(*item->Find("Thing"), {0, 0, 50}, 0.7f);
            });
        object().GetInChildren<GalleryStage>(true)->Add(Looks[2], 0);
    }

    Ref<Object> m_rarity;
    BOOST_DESCRIBE_CLASS(GalleryThings, (Component), (), (), (m_rarity))
};

/// One of the eight kinds at a time over all the rest; its way out or its main button ends it.
class GalleryScreens : public Component {
    void Created() override {
        const Ref<Object> shown = object().GetInParents<Gallery>()->object().Find("Shown");
        for (int i = 0; i < m_kinds->ChildCount(); ++i) {
            Object& screen = shown->Find("Kinds")->Child(i);
            const auto show = [shown, screen = Ref<Object>(&screen)](bool on) {
                shown->SetActive(on);
                screen->SetActive(on);
            };
            m_kinds->Child(i).Get<Button>()->OnClick.Add(*this, [show] { show(true); });
            for (const char* name : {"Close", "Main", "Next", "Menu"})
                if (const auto end = screen.Find(name)) end->Get<Button>()->OnClick.Add(*this, [show] { show(false); });
            if (const auto stage = screen.GetInChildren<GalleryStage>(true)) stage->Add(Looks[1], 0);
        }
    }

    Ref<Object> m_kinds;
    BOOST_DESCRIBE_CLASS(GalleryScreens, (Component), (), (), (m_kinds))
};

const KnownType<GalleryThings> known;
const KnownType<GalleryScreens> knownScreens;

}  // namespace
