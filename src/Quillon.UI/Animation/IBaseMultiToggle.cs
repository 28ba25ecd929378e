namespace Quillon.UI.Animation;

/// <summary>An element with named states, each of which is on or off.</summary>
public interface IBaseMultiToggle
{
    int StateCount { get; }
    bool this[int position] { get; set; }
    bool this[string name] { get; set; }
    IBaseMultiToggleEntry? GetState(int position);
    IBaseMultiToggleEntry? GetState(string name);
    void Add(IBaseMultiToggleEntry entry);
    bool IsFixedStates();
    bool IsTransitioning(int position);
    bool IsTransitioning(string name);
    void Setup();
    void Validate();
}

/// <summary>One state of a multi-toggle.</summary>
public interface IBaseMultiToggleEntry
{
    string Name { get; set; }
    Action? OnChanged { get; set; }
    bool IsOn { get; set; }
    AnimSequencer? Sequencer { get; }
    void Validate();
    void Update();
    void OnEnable();
    void OnPostEnable();
    void OnDisable();
    /// <param name="activeCounter">For each object, the number of the toggle's states that require it to be shown.</param>
    void Initialise(Dictionary<SceneObject, int> activeCounter);
    void Setup(string name, bool isOn);
}
