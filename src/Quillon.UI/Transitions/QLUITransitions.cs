namespace Quillon.UI.Transitions;

/// <summary>Covers the screen on request. Requests that come while it is covered share the same transition.</summary>
public class QLUITransitions : Component
{
    readonly Dictionary<string, QLUITransition> typeToPrefabMap = [];
    QLRootUI rootUi = null!;

    public QLUITransition? Current { get; set; }
    public QLUITranstionState State => Current ? Current.State : QLUITranstionState.FadedOut;
    public bool FadingIn => State == QLUITranstionState.FadingIn;
    public bool FadingOut => State == QLUITranstionState.FadingOut;
    public bool FadedOut => State == QLUITranstionState.FadedOut;
    public bool Transitioning => Current && Current.Transitioning;

    public virtual float Progress
    {
        get => Current ? Current.Progress : 0;
        set
        {
            if (Current) Current.Progress = value;
        }
    }

    protected override void OnCreated() => rootUi = Get<QLRootUI>()!;

    public void RegisterDefaultTransition(QLUITransition template) => RegisterTransitionType(template, "");
    public void RegisterTransitionType(QLUITransition template, string name) => typeToPrefabMap[name] = template;
    public virtual QLUITransition? GetPrefab(string name) => typeToPrefabMap.GetValueOrDefault(name);

    /// <summary>Covers the screen until the returned lock is released.</summary>
    public QLUITransitionLock Show(string? name = null)
    {
        if (!Current || !Current.Transitioning)
        {
            var made = rootUi.AddPrefabToLayer(GetPrefab(name ?? ""), rootUi.TransitionLayer);
            Current = made ? made : new SceneObject("DefaultTransition", rootUi.TransitionLayer.Object).Add<QLUIDefaultTransition>();
            SetupCurrentTransition(Current);
        }
        return Current.Retain();
    }

    protected virtual void SetupCurrentTransition(QLUITransition transition)
    {
        transition.LockInteraction(rootUi);
        transition.Object.SetParent(rootUi.TransitionLayer.Object, false);
        transition.Object.Active = true;
    }

    /// <summary>Covers the screen until the returned action is called. That action also calls <paramref name="callback"/>.</summary>
    public Action<T> ShowUntil<T>(Action<T> callback, string? name = null)
    {
        var hold = Show(name);
        return value =>
        {
            // The screen must be uncovered even if the callback throws.
            try { callback(value); }
            finally { hold.Release(); }
        };
    }

    public void ReleaseAllLocks()
    {
        if (Current) Current.ReleaseAll();
    }

    public void SetText(string text, int layer = 0)
    {
        if (Current) Current.SetText(text, layer);
    }

    public virtual void FastForward()
    {
        if (Current) Current.FastForward();
    }

    /// <summary>Moves the progress bar slowly towards its end, for loads that don't report their progress.</summary>
    public void AddFakeProgress() => Progress += Time.Delta * Math.Min(1 - Progress, 0.25f);
}
