namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Plays another step, but only if that step is switched on.</summary>
public sealed class ToggleProxyChainStep : ProxyChainStep
{
    [Authored] BaseChainStep? StepToToggle = null;

    public bool IsOn
    {
        get => StepToToggle && ProxyStep == StepToToggle;
        set => ProxyStep = value ? StepToToggle : null;
    }

    /// <summary>
    /// Prepares <see cref="StepToToggle"/> even if it is switched off, so that it can be switched on after the chain has been prepared.
    /// </summary>
    public void PrepToStartCondition()
    {
        if (!StepToToggle) return;
        StepToToggle.Create();
        StepToToggle.Prepare();
    }
}
