#include <algorithm>
#include <string>
#include <vector>

#include "engine/assets/bundles.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/render/texture.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"
#include "engine/ui/rect.h"
#include "engine/ui/text.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"

// Lays every icon, frame and room, what alpacas wear and a sample of looks on one sheet, drawn by the game itself.

using namespace engine;
using namespace tundrel;

namespace {

class ContactSheet : public Component {
    static constexpr int Columns = 24, Rows = 4;
    static constexpr float Width = 2, Height = 3.2f;  // of one figure's place
    static constexpr float Pixels = 49.5f;            // in one of these units

    void Created() override {
        ShowItems();
        for (const char* prefix : {"stat-", "skill-", "icon-"}) ShowSigns(prefix);
        ShowDyed();
        ShowFrames();
        ShowRooms();
        ShowFigures();
    }

    static std::vector<std::string> SpritesFrom(const std::string& prefix) {
        std::vector<std::string> names = bundles::Names(archive::Kind::Sprites);
        std::erase_if(names, [&](const std::string& name) {
            return !name.starts_with(prefix) || name.find('.') != std::string::npos;
        });
        return names;
    }

    void ShowIcon(Object& group, const std::string& sprite, const std::string& caption, MaterialRef material = {}) {
        Object& icon = Template("contact-icon").Copy(&group);
        for (const char* size : {"Thing", "Thumb"}) {
            icon.Find(size)->Get<Image>()->SetSprite(sprite);
            if (material) icon.Find(size)->Get<Image>()->SetMaterial(material);
        }
        icon.Find("Caption")->Get<Text>()->SetText(caption);
    }
    void ShowItems() {
        for (const std::string& sprite : SpritesFrom("item-")) ShowIcon(*m_items, sprite, sprite.substr(5));
    }
    void ShowSigns(const std::string& prefix) {
        for (const std::string& sprite : SpritesFrom(prefix)) ShowIcon(*m_signs, sprite, sprite);
    }

    /// What is made of wool, each from another alpaca.
    void ShowDyed() {
        int number = 0;
        for (const std::string& sprite : SpritesFrom("wool-")) {
            const auto coat = Material::Make("Coat");
            const Customview look{ItemFactory::Instance->GetFarmLookByRarity(Rarity(number++ % 5))};
            ItemFactory::Instance->SetLookStatsToMaterial(look.GetFullLook(), *coat);
            ShowIcon(*m_signs, sprite, sprite, coat);
        }
    }

    void ShowFrames() {
        const std::pair<const char*, const char*> frames[] = {{"common", "Socks"},
                                                              {"uncommon", "Addon-Cactus"},
                                                              {"rare", "Booth-Truck"},
                                                              {"epic", "Stage-Campfire"},
                                                              {"legendary", "Booth-League-Gold"}};
        for (const auto& [rarity, item] : frames) {
            Object& frame = Template("kit/frame").Copy(&*m_frames);
            frame.Get<Image>()->SetSprite(std::string("kit-frame-") + rarity);
            frame.Find("Medal")->SetActive(std::string(rarity) == "legendary");
            frame.Find("Item")->Get<Image>()->SetSprite(std::string("item-") + item);
        }
    }

    /// Single ones, and those that were made from three.
    void ShowRooms() {
        const auto sprites = SpritesFrom("room-");
        for (const std::string& sprite : sprites) {
            if (sprite.ends_with("-front") || sprite.ends_with("-top") || sprite.ends_with("-2")) continue;
            const bool isWide = sprites::Find(sprite)->DrawnSize().x > 600;
            Object& room = Template("contact-room").Copy(isWide ? &*m_halls : &*m_rooms);
            room.Find("Back")->Get<Image>()->SetSprite(sprite);
            const bool hasFront = std::ranges::find(sprites, sprite + "-front") != sprites.end();
            room.Find("Front")->SetActive(hasFront);
            if (hasFront) room.Find("Front")->Get<Image>()->SetSprite(sprite + "-front");
            room.Find("Caption")->Get<Text>()->SetText(sprite.substr(5));
        }
    }

    Shared<Alpaca> NewAlpaca(const std::string& type, Rarity rarity) const {
        const Customview look{ItemFactory::Instance->GetFarmLookByRarity(rarity)};
        return Alpaca::Create(0, 1, type, true, look, InventoryOwner::Me);
    }
    Object& Place(const std::string& type, int place) {
        Object& figure = Template("items/" + type).Copy(&*m_stage);
        const int column = place % Columns, row = Rows - 1 - place / Columns;
        figure.SetPosition({(float(column) + 0.5f) * Width, (float(row) + 0.03f) * Height, 0});
        return figure;
    }
    void Show(const Shared<Alpaca>& alpaca, int place) {
        Place(alpaca->ItemTypeName(), place)
            .Get<AlpacaModel>()
            ->SetStatsToMaterial(alpaca->GetCustomView()->GetFullLook(), alpaca, false);
    }

    /// A row that shows what alpacas wear, two of looks from common to legendary, and one of people.
    void ShowFigures() {
        m_stage = &Object::Make("Stage");
        m_stage->SetPosition({0, 5000, 0});  // nobody else looks there
        Object& eye = Object::Make("Eye", &*m_stage);
        eye.SetPosition({Width * Columns / 2, Height * Rows / 2, -10});
        Camera& camera = eye.Add<Camera>();
        camera.Orthographic = true;
        camera.Size = Height * Rows / 2;
        camera.Target = RenderTexture::Get(int(Width * Columns * Pixels), int(Height * Rows * Pixels));
        m_live->SetTexture(camera.Target);

        int place = 0;
        for (const std::string& type : Inventory::Instance().GetAllPossibleAlpacaAccessory(false)) {
            const auto alpaca = NewAlpaca("Alpaca", Rarity::common);
            const auto item = std::make_shared<AlpacaAccessoirieItem>(1, type, InventoryOwner::Me);
            item->ApplyToInventory();
            alpaca->ResizeEquipment(1);
            alpaca->EquipItem(item);
            Show(alpaca, place++);
        }
        for (place = Columns; place < 3 * Columns; ++place) {
            const char* age = place % 6 == 3 ? "Alpaca Child" : place % 6 == 5 ? "Alpaca Baby" : "Alpaca";
            Show(NewAlpaca(age, Rarity((place - Columns) * 5 / (2 * Columns))), place);
        }
        for (; place < Rows * Columns; ++place) {
            const auto kind = HumanType((place - 3 * Columns) / 4);
            const auto look = ItemFactory::GetRandomHumanLook(kind);
            const auto worker = std::make_shared<Worker>(1, "Worker", look, InventoryOwner::Me, false);
            Place("Worker", place).GetInChildren<HumanModel>()->SkinHuman(worker, kind);
        }
    }

    Ref<Object> m_items, m_signs, m_frames, m_rooms, m_halls, m_stage;
    Ref<RawImage> m_live;
    BOOST_DESCRIBE_CLASS(ContactSheet, (Component), (), (), (m_items, m_signs, m_frames, m_rooms, m_halls, m_live))
};

const KnownType<ContactSheet> known;

}  // namespace
