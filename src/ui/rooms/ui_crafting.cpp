#include "ui/rooms/ui_crafting.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/products.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/sheet_foot.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "scenes/views/item_ui_element.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_Crafting>()
                       .Call<&UI_Crafting::CompleteOneFillStep>()
                       .Call<&UI_Crafting::CompleteProductWithDiamonds>()
                       .Call<&UI_Crafting::BuyDefaultLevelItem>();

const PanelEvent<UI_Director> opens(EventName::OpenCraftingUI, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.CraftingUIPanel);
    ui.CraftingUIPanel->init(args.Value<Shared<Building>>(0));
    LookInBesideSheet(*args.Value<Shared<Building>>(0), true);
});

const PanelExample example("Crafting", [] {
    const auto knittery = ExampleRoom("Knittery", 2);
    RawMaterial::GiveToPlayer("Wool", 400, {});
    RawMaterial::GiveToPlayer("Yarn", 90, {});
    const ProductRecipe socks("Socks", knittery);
    socks.Unlock();
    for (int i = 0; i < 3; ++i) socks.FillStep();
    Bus::TriggerEventGeneric(EventName::OpenCraftingUI, {EventArgSpec(knittery)});
});

int Owned(const char* material) { return Inventory::Instance().GetCountByType(material); }

}  // namespace

/// A place on the shelf for each product of the workshop that makes most.
static void MakeRoomForAll(std::vector<Ref<Object>>& shelf) {
    for (const auto& room : WoolWorkshops())
        while (shelf.size() < ProductsOf(room).size()) {
            auto& next = shelf.front()->Copy(shelf.front()->Parent());
            next.SetName("Recipe" + std::to_string(shelf.size()));
            shelf.push_back(&next);
        }
}

void UI_Crafting::Created() {
    MakeRoomForAll(craftingRecipeButtons);
    for (int i = 0; i < int(craftingRecipeButtons.size()); ++i)
        craftingRecipeButtons[i]->Get<Button>()->OnClick.Add([this, i] { PressedRecepieButton(i); });
    Bus::StartListening(EventName::UpdateUI, this, &UI_Crafting::UpdateUI);
}

void UI_Crafting::init(const Shared<Building>& workshop) {
    m_selectedBuilding = workshop;
    m_products.clear();
    for (const auto& recipe : GamedataHandler::GetCraftingRecipies(workshop->ItemTypeName(), workshop->Level()))
        m_products.push_back(recipe.ItemToCraft);
    m_chosen = 0;
    for (const auto& word : {m_craftWord, m_unlockWord})
        word->SetText(LocaHelper::GetProduceActionName(workshop->ItemTypeName()));
    UpdateUI();
    Tell(Deed::TRIGGERPRODUCEBUTTON);
}

void UI_Crafting::PressedRecepieButton(int index) {
    if (index >= int(m_products.size())) return;
    m_chosen = std::size_t(index);
    UpdateUI();
    Tell(Trigger::SELECTCRAFTINGRECIPE);
}

// --- What it shows

void UI_Crafting::UpdateUI() {
    if (!m_selectedBuilding) return;
    ShowShelf();
    const bool hasRecipes = !m_products.empty(), isKnown = hasRecipes && Chosen().IsKnown();
    m_craftingTitleText->SetText(hasRecipes ? LocaHelper::GetItemName(m_products[m_chosen])
                                            : LocaHelper::GetRoomName(m_selectedBuilding->ItemTypeName()));
    m_known->SetActive(isKnown);
    m_locked->SetActive(hasRecipes && !isKnown);
    CraftOneStepButton->object().SetActive(isKnown);
    CraftInstantAllStepButton->object().Parent()->SetActive(isKnown);  // its place, too
    const bool isNew = hasRecipes && !isKnown && Chosen().CanUnlock();
    UnlockButton->object().SetActive(isNew);
    GiveFootTo(*m_locked->Parent()->Get<Rect>(), !isKnown && !isNew);
    if (isKnown)
        ShowRecipe();
    else if (hasRecipes)
        ShowLocked();
}

void UI_Crafting::ShowShelf() {
    for (std::size_t i = 0; i < craftingRecipeButtons.size(); ++i) {
        auto& button = *craftingRecipeButtons[i];
        button.SetActive(i < m_products.size());
        if (i >= m_products.size()) continue;
        const ProductRecipe recipe(m_products[i], m_selectedBuilding);
        const bool isOpen = recipe.IsKnown() || recipe.CanUnlock();  // the first one teaches it
        const auto picture = button.Find("Thing")->Get<Image>();
        picture->SetMaterial(nullptr);
        picture->SetSprite(ItemFactory::GetItemSprite(m_products[i]));
        if (recipe.IsKnown()) ShowPiece(*picture, recipe);
        picture->SetColor({1, 1, 1, isOpen ? 1 : 0.35f});
        button.Find("Name")->Get<Text>()->SetText(LocaHelper::GetItemName(m_products[i]));
        button.Find("Ring")->SetActive(i == m_chosen);
        button.Find("Lock")->SetActive(!isOpen);
    }
}

/// In the colours that it will have.
void UI_Crafting::ShowPiece(Image& picture, const ProductRecipe& recipe) {
    const auto piece = recipe.Next();
    ItemFactory::Instance->SetSpriteFromIcon(piece, &picture, [&picture, piece](ItemUIElement& icon) {
        ShowIcon(picture, *piece, icon.LoadedMemberSprite, icon.LoadedMemberMaterial);
    });
}

void UI_Crafting::ShowLocked() {
    const auto recipe = Chosen();
    const auto picture = m_locked->Find("Thing")->Get<Image>();
    picture->SetSprite(ItemFactory::GetItemSprite(m_products[m_chosen]));
    picture->SetColor({1, 1, 1, recipe.CanUnlock() ? 1 : 0.35f});
    m_locked->Find("New")->SetActive(recipe.CanUnlock());
    m_locked->Find("Lock")->SetActive(!recipe.CanUnlock());
    m_reason->SetText(recipe.CanUnlock() ? LocaHelper::GetItemDescription(m_products[m_chosen]) : recipe.Requirement());
}

void UI_Crafting::ShowRecipe() {
    const auto recipe = Chosen();
    const int steps = recipe.Steps(), diamonds = recipe.Diamonds();
    ShowPiece(*NextProductImage, recipe);
    currentLevel->SetText(std::to_string(recipe.Level()));
    NextLevel->SetText(std::to_string(recipe.Level() + 1));
    ProductLevelCap->SetText(LocaHelper::GetPhrase("MaxLevel", recipe.LevelCap()));
    ProductLevelCap->object().SetActive(recipe.HasReachedCap());  // why it goes no further
    for (int i = 0; i < int(m_steps.size()); ++i) m_steps[i]->Find("Done")->SetActive(i < steps);

    const int wool = recipe.Wool(), yarn = recipe.Yarn();
    ShowCost(*woolCost, std::to_string(wool), Owned("Wool") >= wool);
    ShowCost(*yarnCost, std::to_string(yarn), Owned("Yarn") >= yarn);
    yarnCost->object().Parent()->SetActive(yarn != 0);
    ShowCost(*diamondCost, std::to_string(diamonds), BaseRessourcesManager::Instance->CanPurchaseWithPremium(diamonds));
    CraftOneStepButton->SetNotYet(recipe.HasReachedCap());
    CraftInstantAllStepButton->SetNotYet(recipe.HasReachedCap());
    ShowStats();
}

void UI_Crafting::ShowStats() {
    constexpr auto Moss = Color::Hex(0x5D8546), Cocoa = Color::Hex(0x5B3129);
    const auto recipe = Chosen();
    const bool isFirst = recipe.Level() == 0;  // only what it will have
    const auto now = isFirst ? std::vector<CombatStat>() : recipe.Stats(recipe.Level());
    const auto next = recipe.Stats(recipe.Level() + 1);
    for (std::size_t i = 0; i < m_stats.size(); ++i) {
        m_stats[i]->SetActive(i < next.size());
        if (i >= next.size()) continue;
        const auto before = std::ranges::find(now, next[i].Key, &CombatStat::Key);
        const int value = before == now.end() ? 0 : before->Value;
        const auto write = [&](const char* name, const std::string& text) -> Text& {
            Text& line = *m_stats[i]->Find(name)->Get<Text>();
            line.SetText(text);
            return line;
        };
        write("Words", LocaHelper::GetStatName(NameOf(next[i].Key)));
        m_stats[i]->Find("Icon")->Get<Image>()->SetSprite("stat-" + NameOf(next[i].Key));
        m_stats[i]->Find("Before")->SetActive(!isFirst && next[i].Value != value);
        write("Now", std::to_string(value));
        write("Then", std::to_string(next[i].Value)).SetColor(next[i].Value > value ? Moss : Cocoa);
    }
    constexpr float Row = 70, Most = 3;  // the picture takes what is left over
    m_statsView->SetHeight(std::min(float(next.size()), Most) * Row);
}

// --- What its buttons do

void UI_Crafting::Reward(const Shared<FarmProduct>& product) {
    if (!product) return;
    ShowReward({product});
}

void UI_Crafting::BuyDefaultLevelItem() {
    const auto product = Chosen().Unlock();
    if (!product) return TellInPanel("UseableRecipeLocked");
    UpdateUI();
    Reward(product);
}

void UI_Crafting::CompleteOneFillStep() {
    const auto recipe = Chosen();
    if (recipe.HasReachedCap()) return TellInPanel("MaximumProductLevelInfo");
    if (Owned("Wool") < recipe.Wool()) return TellInPanel("NotEnoughWool", MessageKind::GOTOSHEARINGMESSAGE);
    if (Owned("Yarn") < recipe.Yarn()) return TellInPanel("NotEnoughYarn", MessageKind::GOTOSPINDLEMESSAGE);
    Tell(Trigger::TRIGGERCRAFTBUTTON);
    const auto progress = recipe.FillStep();
    Bus::TriggerEvent(EventName::UpdateUI);
    PlaySound(progress.product ? SoundType::Upgrade_AlpacaAccessory_3 : SoundType::Storage_fillup);
    if (!progress.product) return;
    Reward(progress.product);
    Tell(Trigger::TRIGGERCLAIMCRAFTBUTTON);
}

void UI_Crafting::CompleteProductWithDiamonds() {
    const auto recipe = Chosen();
    if (recipe.HasReachedCap()) return TellInPanel("MaximumProductLevelInfo");
    const auto progress = recipe.FillAll();
    if (!progress.isPaid) return OpenPremiumShop({ShopLayer::Diamonds}, "Premium Redirect");
    Bus::TriggerEvent(EventName::UpdateUI);
    PlaySound(SoundType::Upgrade_AlpacaAccessory_3);
    Reward(progress.product);
    Tell(Trigger::TRIGGERCLAIMCRAFTBUTTON);
}

}  // namespace tundrel
