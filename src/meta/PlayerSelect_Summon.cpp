#include <fmt/format.h>

#include "data/HeroPolicies.h"
#include "data/ItemTypes.h"
#include "engine/Random.h"
#include "engine/platform/Platform.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "meta/RewardOfferGrants.h"
#include "meta/RewardOfferManager.h"
#include "platform/Analytics.h"
#include "platform/Manager.h"
#include "platform/ProgressionFunnel.h"
#include "ui/NotePopup.h"
#include "ui/UIManager.h"

constexpr int piecesOfSummon = 4;        // for one who is there already

static void Refuse(const std::string& reason) { ProgressionFunnel::RecordCurrent("summon_blocked", reason); }

// ---- Who comes ----

template <class Group>
static std::vector<PlayerType> Summonable() {
    std::vector<PlayerType> heroes;
    for (Group kind : Kinds<Group>())
        if (const PlayerType hero = *Same<PlayerType>(kind); !Infomation::IsOpen(hero) || Infomation::playerLevel[hero] < Infomation::maxLevel)
            heroes.push_back(hero);
    return heroes;
}

std::vector<PlayerType> PlayerSelect::gachaNormalPlayerList() { return Summonable<NormalPlayerType>(); }
std::vector<PlayerType> PlayerSelect::gachaSpecialPlayerList() { return Summonable<SpecialPlayerType>(); }

float PlayerSelect::gachaSpecialRate() {
    const auto normal = gachaNormalPlayerList().size(), special = gachaSpecialPlayerList().size();
    if (normal == 0) return special == 0 ? 0.0f : 100.0f;
    return 11.0f * static_cast<float>(special) / static_cast<float>(normal);
}

bool PlayerSelect::MayBringNewHero() {
    const auto isAnyNew = [](const std::vector<PlayerType>& heroes) { return !std::ranges::all_of(heroes, &Infomation::IsOpen); };
    return isAnyNew(gachaNormalPlayerList()) || isAnyNew(gachaSpecialPlayerList());
}

// The first one for gold brings somebody new, as long as there is anybody.
static std::vector<PlayerType> Promised() {
    if (Infomation::FirstCampGoldSummonState != FirstCampSummonPolicy::Eligible) return {};
    return FirstCampSummonPolicy::GetCandidates(PlayerSelect::gachaNormalPlayerList(), &Infomation::IsOpen);
}

bool PlayerSelect::PromisesNewHero() { return !Promised().empty(); }

PlayerType PlayerSelect::Draw(SummonType type) {
    if (const auto promised = Promised(); type == SummonType::Gold && !promised.empty()) {
        ProgressionFunnel::RecordCurrent("first_gold_summon_guaranteed");
        return Random::Of(promised);
    }
    const auto normal = gachaNormalPlayerList(), special = gachaSpecialPlayerList();
    const bool isSpecial = !special.empty() && (normal.empty() || Random::Range(0.0f, 100.0f) < gachaSpecialRate());
    return Random::Of(isSpecial ? special : normal);
}

HeroGain PlayerSelect::Summon(SummonType type) {
    ProgressionFunnel::RecordCurrent("summon_started", Name(type));
    const PlayerType hero = Draw(type);
    const bool isNew = !Infomation::IsOpen(hero);
    const HeroGain gain{hero, isNew ? HeroGain::NewHero : HeroGain::Pieces, Infomation::playerLevel[hero], Infomation::playerPiece[hero], true};
    if (isNew) Infomation::playerUnlock[hero] = 1;
    else AddPieces(hero, piecesOfSummon);
    if (type == SummonType::Gold) Infomation::FirstCampGoldSummonState = FirstCampSummonPolicy::Consumed;
    return gain;
}

// ---- Summons ----

static void TellNobodyIsLeft() { services.Ui->Get<NotePopup>().Show({"Summon", "Portrait_CampFire", "NobodyLeft"}); }

void PlayerSelect::PlayerGachaGold() {
    ProgressionFunnel::RecordCurrent("summon_gold_requested");
    const int price = gachaData().goldGachaPrice;
    if (isGacha()) return Refuse("gold/busy");
    if (!MaySpend()) return Refuse("gold/tutorial_locked");
    if (services.Progression->Gold() >= price && !services.Game->HasAvailableGachaPlayer()) return Refuse("gold/no_candidates"), TellNobodyIsLeft();
    HeroGain gain;
    if (!Buy({.gold = price}, [&] { gain = Summon(SummonType::Gold); })) return Refuse("gold/not_enough_gold");
    Report(SummonType::Gold, gain);
    Show(gain);
}

void PlayerSelect::PlayerGachaAD() {
    ProgressionFunnel::RecordCurrent("summon_ad_requested");
    if (isGacha()) return Refuse("ad/busy");
    if (const char* problem = services.RewardOffers->Problem(RewardOfferType::BonfireSummon)) return Refuse(std::string("ad/") + problem);
    if (!MaySpend()) return Refuse("ad/tutorial_locked");
    if (!services.Game->HasAvailableGachaPlayer()) return Refuse("ad/no_candidates"), TellNobodyIsLeft();
    RewardOfferGrants::BonfireSummonReward();
}

void PlayerSelect::RewardPlayerGachaAD() {
    ProgressionFunnel::RecordCurrent("summon_ad_reward_received");
    if (isGacha() || !services.Game->HasAvailableGachaPlayer()) return;  // it stays ready
    HeroGain gain;
    if (!services.RewardOffers->Give(RewardOfferType::BonfireSummon, [&] { gain = Summon(SummonType::AD); })) return Refuse("ad/reward_server_time_unavailable");
    Report(SummonType::AD, gain);
    Show(gain);
}

// The button is one for both: who can pay for a new hero gets him first, and who has no network can still pay.
bool PlayerSelect::IsSummonFree() const {
    const bool buysNewHero = PromisesNewHero() && services.Progression->Gold() >= gachaData().goldGachaPrice;
    return Platform::isOnline && services.ServerTime->IsServerTimeTrusted() && services.RewardOffers->IsReady(RewardOfferType::BonfireSummon) && !buysNewHero;
}

void PlayerSelect::Report(SummonType type, const HeroGain& gain) const {
    const bool isNew = gain.kind == HeroGain::NewHero;
    ProgressionFunnel::RecordCurrent(isNew ? "hero_summoned_new" : "hero_summoned_duplicate", fmt::format("{}/{}", Name(type), Name(gain.hero)));
    services.Analytics->HeroSummoned(Name(type), Name(gain.hero), isNew);
}

// ---- Heroes that are sold ----

std::optional<Price> PlayerSelect::PlayerPrice(PlayerType hero) {
    if (const auto special = Same<SpecialPlayerType>(hero)) return Price{.gold = gachaData().specialPlayerPurchasePrice[*special]};
    if (const auto weekly = Same<WeeklyRewardPlayerType>(hero))
        return Price{.items = {{InventoryItemType::WeeklyTicket, gachaData().weeklyRewardPlayerPurchasePrice[*weekly]}}};
    return {};
}

void PlayerSelect::PlayerPurchase() {
    const PlayerType hero = tempSelectPlayerType;
    const auto price = PlayerPrice(hero);
    if (!price || Infomation::IsOpen(hero) || !MaySpend()) return;
    if (Buy(*price, [&] { Infomation::playerUnlock[hero] = 1; })) Show({hero, HeroGain::NewHero});
}
