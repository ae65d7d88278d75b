#pragma once

#include "bosses/Boss.h"

class VideoTape;

// The last boss of the waves: a television that plays with the hero, and drops bombs and plugs meanwhile. No blow hurts it
// but in the moment after a tape was pushed into it. What does: its own plugs, once they are in both sockets.
class Boss_Arc : public Boss {
public:
    static Ref<Boss_Arc> Here();               // none: this isn't its hall
    void OnDisabled() override;
    bool Thinks() const override { return false; }
    bool IsAttackAble() const override { return isDamaged; }
    int Phase() const override;                // which game it plays, from 1 on
    std::string_view Demand() const override;
    int Shown() const;                         // on its screen, in that game: a colour, a side or a light; 0: nothing
    std::array<NodeRef, 3> called;             // on the floor, while it calls colours: red, green, blue

    void StrikeHero();
    bool IsRedLight() const { return isRedLight; }  // whoever steps now is struck
    void VideoTapeDamaged();                   // it was pushed into Arc
    void VideoTapeRespawn();                   // into a corner

    FIELD(float, attackTime, 7);               // s, before bombs, and before plugs
    FIELD(float, plugAttackTime, 1);           // s, after each plug
    FIELD(float, bombAttackTime, 0.1f);        // s, between bombs
    FIELD(float, skillTime, 10);               // s, before each game
    FIELD(int, plugDamage, 2000);              // to Arc, of both plugs, and of the tape
    FIELD(std::vector<Ref<Object>>, plug, {}); // in the left socket, and in the right
    FIELD(std::vector<Ref<Object>>, skillHint, {});  // how its games go: sides, colours, red light
    FIELD(Ref<Animator>, plugEffectAnimator, nullptr);

protected:
    void StartAttacks() override;
    void ResetScene(bool isOn) override;
    void Fallen() override;

private:
    struct Game;
    Routine BombAttack();
    Routine Bomb(NodeRef at);
    Routine PlugAttack();
    void PlugIn(std::size_t socket, const NodeRef& cell);
    void Unplug();
    void ShortCircuit();

    Routine SkillAttack();
    Routine Change(std::string game);
    Routine GreenRedLight();
    Routine RGB();
    Routine LeftRightLight();
    Routine ShowToRemember(std::string game, std::vector<int> values);
    void Show(std::string_view game, int value);
    void ShowHint(int index);

    bool TrySpawnVideoTape();
    bool ReturnVideoTape();
    Routine DestroyVideoTape();
    Routine VideoTapeDamagedCoroutine();
    Routine VideoTapeRespawnCoroutine();

    bool IsShown(std::string_view game) const;
    bool isDamaged = false, isAttack = false, isSkill = false, isRedLight = false;
    std::array<NodeRef, 2> plugged;            // the cells of the sockets that hold a plug
    int prevSkillIndex = -1;
    RoutineHandle skill;
    Ref<VideoTape> videoTape;
};
