#include <algorithm>
#include <vector>

#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"
#include "gallery.h"
#include "stage.h"

using namespace engine;

namespace {

class GalleryRow : public Component {
public:
    /// The mood stays with the list: the same row shows another alpaca soon.
    void Show(int index, int& mood, const std::shared_ptr<Texture>& faces) {
        const int who = index % int(Looks.size());
        m_number->SetText(std::to_string(index + 1));
        m_name->SetText(Looks[std::size_t(who)].name);
        m_face->SetTexture(faces);
        const float place = 1 / float(Looks.size());  // of each in the picture; the head has the left half of it
        m_face->SetPart({{float(who) * place, 0}, {place / 2, 1}});
        m_mood = &mood;
        ShowMood();
    }

private:
    void Created() override {
        m_stroke->OnClick.Add(*this, [this] {
            *m_mood = std::min(100, *m_mood + 15);
            ShowMood();
        });
    }
    void ShowMood() {
        m_happiness->SetValue(float(*m_mood) / 100);
        m_happiness->SetText(std::to_string(*m_mood) + " % happy");
    }

    Ref<Text> m_number, m_name;
    Ref<RawImage> m_face;
    Ref<ProgressBar> m_happiness;
    Ref<Button> m_stroke;
    int* m_mood = nullptr;
    BOOST_DESCRIBE_CLASS(GalleryRow, (Component), (), (), (m_number, m_name, m_face, m_happiness, m_stroke))
};

class GalleryLists : public Component {
    void Created() override {
        for (std::size_t i = 0; i < Looks.size(); ++i) m_faces->Add(Looks[i], 3.2f * float(i));
        for (int i = 0; i < 1000; ++i) m_moods.push_back(20 + i * 37 % 71);
        m_herd->Fill(int(m_moods.size()), [this](RecyclingList& list, int index) {
            const auto row = list.NewRow("Row");
            row->Get<GalleryRow>()->Show(index, m_moods[std::size_t(index)], m_faces->Texture());
            return row;
        });
        const std::pair<Ref<Button>, int> ways[] = {{m_first, 0}, {m_middle, 499}, {m_last, 999}};
        for (const auto& [button, index] : ways)
            button->OnClick.Add(*this, [this, index = index] { m_herd->MoveTo(index, 12); });

        for (int i = 0; i < 12; ++i) Put(m_shelf->Content().object(), i, std::size_t(i) % 5);
        for (int i = 0; i < 40; ++i) Put(*m_jars, i * 5 + 3, std::size_t(i * i) % 3);
    }

    static void Put(Object& content, int item, std::size_t rarity) {
        constexpr std::array items = {"yarn", "cheese", "jumper", "jam", "bell", "lantern"};
        constexpr std::array frames = {"common", "uncommon", "rare", "epic", "legendary"};
        Object& frame = Template("kit/frame").Copy(&content);
        frame.Get<Image>()->SetSprite(std::string("kit-frame-") + frames[rarity]);
        frame.Find("Medal")->SetActive(rarity == 4);
        Gallery::WobbleWhenTapped(frame);
        frame.Find("Item")->Get<Image>()->SetSprite(std::string("item-") + items[std::size_t(item) % items.size()]);
    }

    std::vector<int> m_moods;
    Ref<RecyclingList> m_herd;
    Ref<GalleryStage> m_faces;
    Ref<ScrollView> m_shelf;
    Ref<Object> m_jars;
    Ref<Button> m_first, m_middle, m_last;
    BOOST_DESCRIBE_CLASS(GalleryLists, (Component), (), (),
                         (m_herd, m_faces, m_shelf, m_jars, m_first, m_middle, m_last))
};

const KnownType<GalleryRow> knownRow;
const KnownType<GalleryLists> known;

}  // namespace
