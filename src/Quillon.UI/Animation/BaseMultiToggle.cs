namespace Quillon.UI.Animation;

/// <summary>
/// Gives an element any number of named states, each with an animation and with objects that are shown only while the state is on, or off.
/// If a subclass names an enumeration, its members are the states.
/// </summary>
public class BaseMultiToggle<T> : Component, IBaseMultiToggle where T : class, IBaseMultiToggleEntry, new()
{
    [Authored] protected List<T> states = [];
    /// <summary>Whether the states are initialised each time the component is enabled.</summary>
    [Authored] protected bool autoInitialize = true;
    [Authored] protected bool autoValidateSequencers = true;

    protected readonly Dictionary<SceneObject, int> activeCounter = new(ReferenceEqualityComparer.Instance);
    protected bool initialised;

    public IReadOnlyList<T> States => states;
    int IBaseMultiToggle.StateCount => states.Count;

    public virtual bool this[int position] { get => GetStateActive(position); set => SetStateActive(position, value); }
    public virtual bool this[string name] { get => GetStateActive(name); set => SetStateActive(name, value); }

    public virtual T? GetState(string name)
    {
        // A loop instead of a lambda expression, which would allocate a closure: states can change during a song.
        foreach (var state in states) if (state.Name == name) return state;
        return null;
    }

    public virtual T? GetState(int position) => position >= 0 && position < states.Count ? states[position] : null;
    IBaseMultiToggleEntry? IBaseMultiToggle.GetState(string name) => GetState(name);
    IBaseMultiToggleEntry? IBaseMultiToggle.GetState(int position) => GetState(position);
    void IBaseMultiToggle.Add(IBaseMultiToggleEntry entry) => states.Add((T)entry);

    public virtual bool GetStateActive(string name) => GetState(name)?.IsOn == true;
    public virtual bool GetStateActive(int position) => GetState(position)?.IsOn == true;
    public virtual void SetStateActive(string name, bool isActive) => Set(GetState(name), isActive);
    public virtual void SetStateActive(int position, bool isActive) => Set(GetState(position), isActive);

    static void Set(T? state, bool isActive)
    {
        if (state is not null) state.IsOn = isActive;
    }

    public virtual bool IsTransitioning(string name) => IsPlaying(GetState(name));
    public virtual bool IsTransitioning(int position) => IsPlaying(GetState(position));
    static bool IsPlaying(T? state) => state?.Sequencer is { } sequencer && sequencer && sequencer.IsPlaying;

    // Life cycle

    protected override void OnEnabled()
    {
        if (autoInitialize) Initialise();
        ShowStates();
    }

    void ShowStates()
    {
        foreach (var state in states)
        {
            state.OnChanged -= OnChanged;
            state.OnChanged += OnChanged;
            state.OnEnable();
        }
        foreach (var state in states) state.OnPostEnable();
    }

    protected override void OnDisabled()
    {
        foreach (var state in states)
        {
            state.OnChanged -= OnChanged;
            state.OnDisable();
        }
        activeCounter.Clear();
    }

    protected override void OnLateUpdate()
    {
        foreach (var state in states) state.Update();
    }

    /// <summary>Applies changes at once while the object is inactive, since it isn't updated then.</summary>
    protected virtual void OnChanged()
    {
        if (!Object.ActiveInHierarchy) OnLateUpdate();
    }

    /// <summary>Initialises the toggle, if its object hasn't been active yet.</summary>
    public virtual void Setup()
    {
        if (initialised) return;
        Initialise();
        ShowStates();
    }

    protected virtual void Initialise()
    {
        initialised = true;
        foreach (var state in states) state.Initialise(activeCounter);
    }

    // Fixed states

    public virtual bool IsFixedStates() => GetFixedStateCount() > 0;
    protected virtual Type? GetFixedEnumType() => null;
    /// <summary>
    /// Whether a subclass defines its states in code, but not by an enumeration. It must then also override
    /// <see cref="GetFixedStateCount"/>, <see cref="GetFixedStates"/> and <see cref="StatesMatch"/>.
    /// </summary>
    protected virtual bool HasOverridenGetFixedStates() => false;

    protected virtual int GetFixedStateCount()
    {
        RequireOverride(nameof(GetFixedStateCount));
        return GetFixedEnumType() is { IsEnum: true } type ? Enum.GetNames(type).Length : 0;
    }

    protected virtual List<T>? GetFixedStates()
    {
        RequireOverride(nameof(GetFixedStates));
        return GetFixedEnumType() is { IsEnum: true } type ? [.. Enum.GetNames(type).Select(MakeState)] : null;
    }

    protected virtual bool StatesMatch()
    {
        RequireOverride(nameof(StatesMatch));
        return GetFixedEnumType() is { IsEnum: true } type && states.Select(s => s.Name).SequenceEqual(Enum.GetNames(type));
    }

    void RequireOverride(string name)
    {
        if (HasOverridenGetFixedStates())
            throw new InvalidOperationException($"{name} should be overriden if HasOverridenGetFixedStates is set");
    }

    static T MakeState(string name)
    {
        var state = new T();
        state.Setup(name, false);
        return state;
    }

    /// <summary>
    /// Replaces the authored states by those that the class defines. Authored states with a matching name keep their settings, others are
    /// dropped.
    /// </summary>
    protected virtual void FixStates()
    {
        if (GetFixedStates() is not { } known) return;
        foreach (var unknown in states.Where(state => !known.Exists(other => other.Name == state.Name)))
            EngineLog.Warning($"{GetType().Name} has no state \"{unknown.Name}\".");
        states = known.ConvertAll(state => GetState(state.Name) ?? state);
    }

    protected override void OnValidate() => Validate();

    public virtual void Validate()
    {
        if (IsFixedStates() && !StatesMatch()) FixStates();
        if (!autoValidateSequencers) return;
        foreach (var state in states)
        {
            state.Validate();
            // Playing an animation activates its object, which may be the element itself. If the element is hidden, it must stay hidden.
            if (state.Sequencer is { } sequencer && sequencer && Object.IsChildOf(sequencer.Object))
                sequencer.Settings.ActivateOnBegin = false;
        }
    }
}
