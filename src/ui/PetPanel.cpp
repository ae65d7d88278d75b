#include "ui/PetPanel.h"

#include "data/HeroPolicies.h"
#include "data/ItemTypes.h"
#include "data/PetTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/ResultView.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(PetPanel);

constexpr float narrow = 53, wide = 109;  // an answer beside another one, and alone

void PetPanel::OnCreated() {
    for (const Ref<Object>& pet : pets) slots.push_back({pet->Find<Image>(), pet->Child("Pet")->Find<Image>(), pet->Child("Lock")});
}

void PetPanel::OnDisabled() {
    RoulettePage::OnDisabled();
    if (const auto roster = services.PlayerSelection) roster->SelectPet(GameManager::selectedPetType);  // the next look begins with who goes along
}

void PetPanel::Refresh() {
    if (isSpinning) return;
    const PetType pet = services.PlayerSelection->tempSelectPetType;
    const bool isNobody = pet == PetType::Total, isOpen = isNobody || Infomation::HasPet(pet);
    for (PetType each : Kinds<PetType>()) {
        const Slot& slot = slots[static_cast<std::size_t>(each)];
        slot.pet->colour = Infomation::HasPet(each) ? white : unknown;
        Show(*slot.lock, !Infomation::HasPet(each));
    }
    PointAt(Int(pet));

    const PlayerType hero = services.Game->selectedPlayerType;
    Show(*above, PortraitOf(hero, Infomation::playerSkin[hero]));
    const std::string name = isNobody ? "Pet_None" : PictureOf(pet), picture = isNobody ? above->sprite.Name() : "Portrait_" + name;
    Show(companion->ThisObject(), !isNobody);
    for (const Ref<Image>& image : {companion, icon}) {
        Show(*image, picture);
        image->colour = isOpen ? white : unknown;
    }
    Show(*petName, name);
    Show(*info, name + "_Info");
    ShowAnswers(pet);
}

void PetPanel::PointAt(int pet) {
    for (std::size_t i = 0; i < slots.size(); ++i) Show(*slots[i].frame, static_cast<int>(i) == pet ? "UI_SlotSelected" : "UI_Slot");
}

void PetPanel::ShowAnswers(PetType pet) const {
    auto tagOf = [](const Ref<Button>& button) -> PriceTag& { return *button->ThisObject().Child("Price")->Find<PriceTag>(); };
    const bool isOpen = pet == PetType::Total || Infomation::HasPet(pet), isLeft = !Infomation::allPetUnlock();
    const Price price = isOpen ? Price{} : PlayerSelect::PetPrice(pet);
    Show(chooseButton->ThisObject(), isOpen);
    Show(*chooseButton->ThisObject().Child("Label")->Find<Text>(), pet == PetType::Total ? "GoAlone" : "ChooseHero");
    Show(buyPet->ThisObject(), !isOpen);
    Show(summonButton->ThisObject(), isLeft);
    chooseButton->Beside<RectTransform>()->size.x = isLeft ? narrow : wide;
    tagOf(buyPet).Show(price);
    ShowReach(*buyPet, IsWithinReach(price));
    tagOf(summonButton).Show({.items = {{InventoryItemType::SkinToken, PlayerSelect::gachaData().petGachaSkinTokenPrice}}});
    Show(*gold, price.gold > 0);
    Show(*cores, price.gold == 0);
}

void PetPanel::Look(PetType pet) {
    services.PlayerSelection->SelectPet(pet);
    Refresh();
}

void PetPanel::Choose() {
    services.PlayerSelection->SelectPet();
    Close();
}

// ---- What he has won ----

Routine PetPanel::Tell(PetGain gain) {
    if (gain.wasDrawn) {
        Show(*cores, false);  // one more would tell who comes
        co_await Roulette(Int(gain.pet), services.Sound->petGachaSFX);
    }
    Look(gain.pet);
    const std::string name = PictureOf(gain.pet);
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    const bool isFirst = std::ranges::count_if(Kinds<PetType>(), &Infomation::HasPet) == 1;
    ResultView::Result result{.news = isFirst ? "FirstPet" : "NewPet", .picture = Sprite("Portrait_" + name), .name = text(name), .about = text(name + "_Info")};
    if (!gain.isNew) {
        result.news = "KnownPet";
        result.about = "";
        result.facts = {{"Item_SpiritCore", text("Item_SpiritCore_Info")}};
        result.answer = "TakeAll";
    }
    services.Sound->PlayOneShotSFX(services.Sound->petNewSFX);
    co_await services.Ui->Get<ResultView>().Show(result);
}
