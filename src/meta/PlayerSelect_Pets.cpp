#include "data/ItemTypes.h"
#include "data/PetTypes.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/PlayerSelect.h"
#include "save/UserDataManager.h"
#include "ui/PetPanel.h"
#include "ui/UIManager.h"

using enum InventoryItemType;

// ---- Which one comes ----

struct PetGrade { float chance; std::vector<PetType> pets; };  // %

template <class Grade>
static std::vector<PetType> PetsOf() {
    std::vector<PetType> pets;
    for (Grade each : Kinds<Grade>()) pets.push_back(*Same<PetType>(each));
    return pets;
}

static const std::vector<PetGrade>& Grades() {
    static const std::vector<PetGrade> grades{{60, PetsOf<PetGrade1Type>()}, {35, PetsOf<PetGrade2Type>()}, {4.95f, PetsOf<PetGrade3Type>()}, {0.05f, PetsOf<PetGrade4Type>()}};
    return grades;
}

int PlayerSelect::GradeOf(PetType pet) {
    return Same<PetGrade1Type>(pet) ? 1 : Same<PetGrade2Type>(pet) ? 2 : Same<PetGrade3Type>(pet) ? 3 : 4;
}

PetType PlayerSelect::DrawPet() {
    float roll = Random::Range(0.0f, 100.0f);
    for (const PetGrade& grade : Grades())
        if ((roll -= grade.chance) < 0) return Random::Of(grade.pets);
    return Random::Of(Grades().back().pets);
}

void PlayerSelect::PetGachaSkinToken() {
    if (isGacha() || !MaySpend() || Infomation::allPetUnlock()) return;
    PetGain gain;
    auto give = [&] {
        const PetType pet = DrawPet();
        gain = {pet, !Infomation::HasPet(pet), true};
        if (gain.isNew) Infomation::petUnlock[pet] = 1;
        else services.Inventory->AddItem(SpiritCore, 1);
    };
    if (Buy({.items = {{SkinToken, gachaData().petGachaSkinTokenPrice}}}, give)) Show(gain);
}

// ---- Pets that are sold ----

Price PlayerSelect::PetPrice(PetType pet) {
    if (const auto rare = Same<PetGrade4Type>(pet)) return {.gold = gachaData().petPurchaseGoldPrice[*rare]};
    return {.items = {{SpiritCore, gachaData().petPurchaseSpiritCorePrice.at(static_cast<std::size_t>(GradeOf(pet) - 1))}}};
}

void PlayerSelect::PetPurchase() {
    const PetType pet = tempSelectPetType;
    if (pet == PetType::Total || Infomation::HasPet(pet) || !MaySpend()) return;
    if (Buy(PetPrice(pet), [&] { Infomation::petUnlock[pet] = 1; })) Show({pet});
}

// ---- Who goes along ----

void PlayerSelect::OpenPetTutorial() {
    if (Infomation::tutorialPet != 1) return;
    Buy({}, [] {
        Infomation::petUnlock[PetType::Chiken] = 1;
        Infomation::tutorialPet = 2;
    });
    services.Ui->Get<PetPanel>().Open();
    Show({PetType::Chiken});
}

void PlayerSelect::SelectPet() {
    if (!movable() || (tempSelectPetType != PetType::Total && !Infomation::HasPet(tempSelectPetType))) return;
    services.Game->SwitchPet(tempSelectPetType);
}

void PlayerSelect::Show(const PetGain& gain) {
    if (Infomation::AutoSave) services.UserData->AutoSave();
    PetPanel& page = services.Ui->Get<PetPanel>();
    if (IsShown(&page.ThisObject())) showing = page.Start(page.Tell(gain));
}
