#include "ui/Alram.h"

#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "ui/UIManager.h"

COMPONENT(Alram);

void Alram::Open(Action method, const std::string& message, int needButtonNumber) {
    ++openToken;
    capturedTimeScale.reset();
    onConfirm = std::move(method);
    if (!window || !text || !oneButton || !twoButton) return;  // a scene without the window
    for (auto& npc : npcAnimation) npc->SetActive(false);
    if (!npcAnimation.empty()) Random::Of(npcAnimation)->SetActive(true);
    text->Set(message);
    isOpened = true;
    window->SetActive(true);
    oneButton->SetActive(needButtonNumber == 1);
    twoButton->SetActive(needButtonNumber != 0 && needButtonNumber != 1);
}

int Alram::OpenWithToken(Action method, const std::string& message, int needButtonNumber) {
    Open(std::move(method), message, needButtonNumber);
    return openToken;
}

bool Alram::TryOpenWithToken(Action method, const std::string& message, int needButtonNumber, int& token) {
    token = 0;
    if (isOpened) return false;
    if (!window || !text || !oneButton || !twoButton) {
        Log::Warning("[Alram] 알림 창의 필수 참조가 없어 창을 열 수 없습니다.");
        return false;
    }
    token = OpenWithToken(std::move(method), message, needButtonNumber);
    return true;
}

bool Alram::TryOpenWithTokenPreservingTimeScale(Action method, const std::string& message, int needButtonNumber, int& token) {
    const float scale = Clock::timeScale;
    if (!TryOpenWithToken(std::move(method), message, needButtonNumber, token)) return false;
    capturedTimeScale = scale;
    return true;
}

bool Alram::TryOpenWithTokenPausingTimeScale(Action method, const std::string& message, int needButtonNumber, int& token) {
    if (!TryOpenWithTokenPreservingTimeScale(std::move(method), message, needButtonNumber, token)) return false;
    Clock::timeScale = 0;
    return true;
}

bool Alram::CloseIfOwned(int token) {
    if (!isOpened || token != openToken) return false;
    Close();
    return true;
}

void Alram::Close() {
    ++openToken;
    isOpened = false;
    onConfirm = nullptr;
    for (auto& npc : npcAnimation) npc->SetActive(false);
    if (window) window->SetActive(false);
    const bool isPaused = Clock::timeScale == 0 && services.Ui && IsShown(services.Ui->pausePanel);  // he has looked away meanwhile
    if (!isPaused) Clock::timeScale = capturedTimeScale.value_or(1);
    capturedTimeScale.reset();
}

// The action may open an alert of its own, which stays.
void Alram::Confirm() {
    const int token = openToken;
    try {
        if (Action action = std::exchange(onConfirm, nullptr)) action();
    } catch (...) {
        CloseIfOwned(token);
        throw;
    }
    CloseIfOwned(token);
}

void Alram::Cancel() { Close(); }

void Alram::Dismiss() {
    if (twoButton->ActiveSelf()) Cancel();
    else if (oneButton->ActiveSelf()) Confirm();  // without a button it waits for what it tells of
}

// He can read the address, and has it on the clipboard.
static const bool linksAreTold = (Device::TellLink = [](const std::string& address) {
    const bool isLetter = address.starts_with("mailto:");
    const std::string told = isLetter ? address.substr(7, address.find('?') - 7) : address;
    Device::Clipboard(told);
    int token = 0;
    if (services.Alert) services.Alert->TryOpenWithTokenPreservingTimeScale({}, told, 1, token);
}) != nullptr;
