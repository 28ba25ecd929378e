namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Plays a step only while it is switched on.</summary>
public sealed class ToggleProxyChainStep : ProxyChainStep
{
    [Authored] BaseChainStep? StepToToggle = null;

    public bool IsOn
    {
        get => StepToToggle && ProxyStep == StepToToggle;
        set => ProxyStep = value ? StepToToggle : null;
    }

    /// <summary>Makes the step ready, so that it can be switched on after the chain has prepared.</summary>
    public void PrepToStartCondition()
    {
        if (!StepToToggle) return;
        StepToToggle.Create();
        StepToToggle.Prepare();
    }
}
