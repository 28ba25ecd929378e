namespace Kestrine.Workshop.Payments;

/// <summary>A toggle for one test setting, with a hint that explains its effect.</summary>
public sealed class PaymentTestToggle : Component
{
    const double HintShowDurationSeconds = 4;

    [Authored] UIToggle toggle = null!;
    [Authored] TamberText description = null!;
    [Authored] SceneObject hintPanel = null!;
    [Authored] TamberText hintText = null!;
    [Authored] UIButton hintButton = null!;

    Func<bool> get = static () => false;
    Action<bool>? set;
    double hintEnd;

    [Inject]
    void Listen()
    {
        hintButton.AddListener(ShowHint);
        toggle.AddToggleChangedEvent(change => set?.Invoke(change.NowOn));
    }

    public void Populate(string description, Func<bool> get, Action<bool> set, string hint)
    {
        toggle.IsOn = get();
        this.get = get;
        // Stored only after the toggle was set, so that its initial value isn't written back.
        this.set = set;
        this.description.SetLocalisedText(description);
        hintText.SetLocalisedText(hint);
    }

    public void Refresh() => toggle.IsOn = get();

    /// <summary>
    /// Turns the setting off. If it is off already, it is set again, since a purchase may still be pending because of it.
    /// </summary>
    public void Clear()
    {
        if (toggle.IsOn) toggle.IsOn = false;
        else set?.Invoke(false);
    }

    /// <summary>Shows the hint for some seconds, or hides it if it is already shown.</summary>
    public void ShowHint()
    {
        hintPanel.Active = !hintPanel.Active;
        hintEnd = Time.Unscaled + HintShowDurationSeconds;
    }

    protected override void OnUpdate()
    {
        if (hintPanel.Active && Time.Unscaled > hintEnd) hintPanel.Active = false;
    }
}
