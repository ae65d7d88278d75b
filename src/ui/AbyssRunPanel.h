#pragma once

#include "ui/ServicePanel.h"

// The priest knows how far the hero came in the abyss, and takes him back there.
class AbyssRunPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void GoOn();
    void Delete();                             // asks first
    OPERATIONS(GoOn, Delete);

    // What else is only possible without that run asks by this text whether it shall go.
    static void AskToDelete(const char* text, std::function<void()> then);

    FIELD(Ref<Text>, place);
    FIELD(Ref<Text>, date);
    FIELD(Ref<Object>, held);                  // its first child is copied
    FIELD(Ref<Object>, lost);                  // in its place: no blessing comes back to this hero
    FIELD(Ref<Object>, price);
};
