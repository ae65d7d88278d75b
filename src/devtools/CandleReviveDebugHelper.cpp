#include "devtools/CandleReviveDebugHelper.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "dungeon/AbyssRun.h"
#include "dungeon/GridManager.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"

using Helper = CandleReviveDebugHelper;

static const HeldBlessings::Run& Held() { return services.Buffs->run; }
static const HeldBlessings::Run& Kept() { return services.Buffs->AtFire(); }
static int Stage() { return services.Grid->selectedStage; }
static int KeptStage() { return services.Grid->checkPointSelectedStage(); }
static std::string NameOf(const Ref<Map>& room) { return room ? room->ThisObject().name : "null"; }
static std::string_view NameOf(const HeldBlessings::Slot& slot) { return Name(slot.kind); }
static std::string_view NameOf(SynergyType synergy) { return Name(synergy); }

static void Add(std::initializer_list<std::string> more) { Helper::lines.insert(Helper::lines.end(), more); }
static void List(const auto& entries) {
    for (std::size_t i = 0; i < entries.size(); ++i) Add({fmt::format("  {}. {}", i + 1, NameOf(entries[i]))});
}
static bool Begin() {
    if (services.Buffs) Helper::lines.clear();
    return bool(services.Buffs);
}

void Helper::LogCheckPointSave() {
    if (!Begin()) return;
    Add({"=== 촛불 점화: 체크포인트 저장 ===", fmt::format("현재 스테이지: {}", Stage()), "맵 이름: " + NameOf(services.Grid->curMap),
         fmt::format("현재 축복 개수: {}", Held().slots.size()), fmt::format("저장된 체크포인트 축복 개수: {}", Kept().slots.size()), "", "저장된 축복 목록:"});
    List(Kept().slots);
    Add({"", fmt::format("저장된 시너지 개수: {}", Kept().synergies.size())});
    List(Kept().synergies);
}

void Helper::LogBeforeReset() {
    if (!Begin()) return;
    Add({"=== ClearBuffDebuff 호출 전 ===", fmt::format("현재 축복 개수: {}", Held().slots.size()),
         fmt::format("체크포인트 축복 개수: {}", Kept().slots.size()), fmt::format("체크포인트 시너지 개수: {}", Kept().synergies.size())});
}

void Helper::LogAfterReset() {
    if (!Begin()) return;
    Add({"=== ClearBuffDebuff 호출 후 ===", fmt::format("현재 축복 개수: {}", Held().slots.size()),
         fmt::format("체크포인트 축복 개수 (보존되어야 함!): {}", Kept().slots.size()),
         fmt::format("체크포인트 시너지 개수 (보존되어야 함!): {}", Kept().synergies.size())});
    if (Kept().slots.empty()) Logger::Error("❌ 버그 발생! 체크포인트 축복이 삭제되었습니다!");
}

void Helper::LogCandleReviveStart() {
    if (!Begin()) return;
    Add({"=== 양초 부활 시작 ===", "체크포인트 맵: " + NameOf(services.Game->checkPointMap), fmt::format("체크포인트 스테이지: {}", KeptStage()),
         fmt::format("체크포인트 축복 개수: {}", Kept().slots.size()), fmt::format("체크포인트 시너지 개수: {}", Kept().synergies.size()), "", "복원할 축복 목록:"});
    List(Kept().slots);
}

void Helper::LogCheckPointInitComplete() {
    if (!Begin()) return;
    Add({"=== CheckPointInit 완료 ===", fmt::format("복원된 축복 개수: {}", Held().slots.size()),
         fmt::format("복원된 시너지 개수: {}", Held().synergies.size()), "", "복원된 축복 목록:"});
    List(Held().slots);
    Add({"", "복원된 시너지 목록:"});
    List(Held().synergies);
}

void Helper::LogAbyssMiddleSave() {
    lines = {"=== 심연 중간 저장 ===", fmt::format("스테이지: {}", services.Grid ? Stage() : 0)};
    for (auto [key, what] : {std::pair{"AbyssMiddleSaveAlter", "축복"}, {"AbyssMiddleSaveSynergy", "시너지"}}) {
        if (!Store::Has(key)) continue;
        const std::string text = Store::GetText(key);
        Add({fmt::format("저장된 {} 개수: {}", what, std::ranges::count(text, ';') + 1), fmt::format("저장된 {}: {}", what, text)});
    }
}

void Helper::PrintFullStatus() {
    if (!Begin()) return Logger::Error("BuffDebuffManager is null!");
    const std::string rule(40, '=');
    const auto& stage = GridManager::AbyssMiddleSaveSelectedStage;
    auto isThere = [](const auto& saved) { return saved.IsStored() ? "존재" : "없음"; };
    Add({rule, "        양초 부활 시스템 상태", rule,
         "", "[게임 상태]", fmt::format("현재 스테이지: {}", Stage()), "현재 맵: " + NameOf(services.Grid->curMap),
         "체크포인트 맵: " + NameOf(services.Game->checkPointMap), fmt::format("체크포인트 스테이지: {}", KeptStage()),
         "", "[현재 축복/시너지]", fmt::format("현재 축복 개수: {}", Held().slots.size()), fmt::format("현재 시너지 개수: {}", Held().synergies.size()),
         "", "[체크포인트 데이터]", fmt::format("체크포인트 축복 개수: {}", Kept().slots.size()), fmt::format("체크포인트 시너지 개수: {}", Kept().synergies.size()),
         "", "[심연 중간 저장]", "AbyssMiddleSaveSelectedStage: " + (stage.IsStored() ? std::to_string(stage) : "없음"),
         fmt::format("AbyssMiddleSaveAlter: {}", isThere(AbyssRun::blessings)), fmt::format("AbyssMiddleSaveSynergy: {}", isThere(AbyssRun::synergies)), "", rule});
}

static const ScriptCommand checkpoint("checkpoint NAME", [](auto& name, auto) {
    static const std::map<std::string, void (*)()> dumps{
        {"LogCheckPointSave", Helper::LogCheckPointSave}, {"LogBeforeReset", Helper::LogBeforeReset}, {"LogAfterReset", Helper::LogAfterReset},
        {"LogCandleReviveStart", Helper::LogCandleReviveStart}, {"LogCheckPointInitComplete", Helper::LogCheckPointInitComplete},
        {"LogAbyssMiddleSave", Helper::LogAbyssMiddleSave}, {"PrintFullStatus", Helper::PrintFullStatus}};
    const auto found = dumps.find(name);
    if (found == dumps.end()) throw FormatError("no dump is called " + name);
    found->second();
    return nlohmann::json(Helper::lines).dump();
});
