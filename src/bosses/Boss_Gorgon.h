#pragma once

#include "bosses/Boss.h"

// The gorgon. Who looks at her when her glow has gone turns to stone; then she is stone herself, and can be struck in
// peace. Once she is angry she breathes poison in place of that. And all the time spores burst on the floor.
class Boss_Gorgon : public Boss {
public:
    Boss_Gorgon() { blowShape = BlowShape::Block; }
    void FrameTick(float deltaTime) override;
    Routine Blow() override;
    int Phase() const override { return IsAngry(); }
    std::string_view Demand() const override { return gazes ? "LookAway" : ""; }

    FIELD(Ref<Object>, lightObject, nullptr);  // shrinks until she strikes; 3 is its full size
    FIELD(Ref<SpriteRenderer>, eye, nullptr);  // over the hero: whether he looks at her
    FIELD(float, poisonNovaTime, 3);           // s, between two spores
    FIELD(float, skillTime, 8);                // s, between two skills
    FIELD(float, stonedTime, 2);               // s, the hero
    FIELD(float, stunTime, 2);                 // s, she herself
    FIELD(Color, angryColor, Color(1, 0.6862745f, 0.6862745f, 1));

protected:
    void StartAttacks() override;
    void ResetScene(bool isOn) override;
    void Fallen() override;
    bool IsAngry() const;
    virtual float SkillPause() const { return skillTime; }
    static constexpr float sporeTime = 4;      // s, from its first sign until it bursts
    virtual Routine PoisonNova(NodeRef cell);

private:
    Routine PoisonNovas();
    Routine Charge();
    Routine Gaze();
    Routine PetrifyHero();
    Routine Breath();
    bool IsSeenBy(const Player& hero) const;
    void ShowEye();
    void HideLight();
    bool gazes = false;                        // and so he should look away
};
