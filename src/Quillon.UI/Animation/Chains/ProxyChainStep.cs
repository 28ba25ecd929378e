/*
 * Forwards stages, input checks and events to proxyStep, and tracks its own CurrentStep alongside.
 * By default, its settings are copied to the target on creation and whenever ProxyStep is set,
 * because the target is the one that evaluates them. Without a target, Play ends at once and the
 * input methods fall back to the base class.
 */
using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>Plays a step that belongs to another object, as if it were this step. Does nothing if no other step is set.</summary>
public class ProxyChainStep : BaseChainStep
{
    [Authored] BaseChainStep? proxyStep = null;
    [Authored] bool copySettingsToProxy = true;

    public BaseChainStep? ProxyStep
    {
        get => proxyStep;
        set
        {
            proxyStep = value;
            CopySettings();
        }
    }

    protected override void OnCreated() => CopySettings();

    void CopySettings()
    {
        if (copySettingsToProxy && proxyStep != null) proxyStep.CopySettingsFrom(this);
    }

    public override void Create() { if (proxyStep != null) proxyStep.Create(); }
    public override void Prepare() { if (proxyStep != null) proxyStep.Prepare(); }
    public override void Validate() { if (proxyStep != null) proxyStep.Validate(); }
    public override void Reset() { if (proxyStep != null) proxyStep.Reset(); }
    public override void Skip(SkipOverrideSettings? skipSettings) { if (proxyStep != null) proxyStep.Skip(skipSettings); }
    /// <summary>
    /// Left empty because SetStep also runs on the target, which switches its own objects. After a
    /// copy, these are the same as this step's.
    /// </summary>
    protected override void SetupGameObjects() { }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        // The target's Play marks the target as active, not this step, so CanSkip has to ask the
        // target.
        if (proxyStep != null) yield return proxyStep.Play(skipSettings, speed);
    }

    public override bool CanSkip() => proxyStep != null ? proxyStep.CanSkip() : base.CanSkip();
    public override bool DidSkipInputOccur() => proxyStep != null ? proxyStep.DidSkipInputOccur() : base.DidSkipInputOccur();
    public override bool DidContinueInputOccur() => proxyStep != null ? proxyStep.DidContinueInputOccur() : base.DidContinueInputOccur();

    public override void SkipEvent()
    {
        if (proxyStep != null) proxyStep.SkipEvent();
        base.SkipEvent();
    }

    public override void ContinueEvent()
    {
        if (proxyStep != null) proxyStep.ContinueEvent();
        base.ContinueEvent();
    }

    public override void SetStep(PlaySteps step)
    {
        // Both steps must change together: the target needs its stage to accept skips and time its
        // waits, while the parent reads this step's CurrentStep.
        if (proxyStep != null) proxyStep.SetStep(step);
        base.SetStep(step);
    }
}
