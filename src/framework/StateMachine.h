#pragma once

// What a monster or boss does until something makes it do something else. States hold nothing of their own: each kind
// exists once, in `State::Of<Idle>()`, and serves all entities.
template <class T>
class State {
public:
    virtual ~State() = default;
    virtual void Enter(T&) {}
    virtual void Excute(T&) {}  // once per tick
    virtual void Exit(T&) {}
};

template <class Kind>
Kind& StateOf() {
    static Kind instance;
    return instance;
}

template <class T>
class StateMachine {
public:
    explicit StateMachine(T& character) : character(character) {}

    // For the first state: the one before it gets no Exit and is not remembered.
    void SetCurrentState(State<T>* state) {
        currentState = state;
        if (currentState) currentState->Enter(character);
    }
    // May be called from inside a state: it runs at once.
    void ChangeState(State<T>* state) {
        if (currentState) {
            previousState = currentState;
            currentState->Exit(character);
        }
        SetCurrentState(state);
    }
    void Update() { if (currentState) currentState->Excute(character); }

    State<T>* GetCurrentState() const { return currentState; }
    State<T>* GetPrevState() const { return previousState; }
    void SetPreviousState(State<T>* state) { previousState = state; }

private:
    T& character;
    State<T>* currentState = nullptr;
    State<T>* previousState = nullptr;
};
