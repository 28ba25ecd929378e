using System.Collections;
using System.Globalization;

namespace Quillon.UI.Animation.Chains;

/// <summary>
/// One step of a <see cref="FlowChain"/>. It is created (<see cref="Create"/>), put into its start state (<see cref="Prepare"/>) and
/// played. <see cref="IsActive"/> is true while it does its own work. Afterwards, it may wait for the player, who can also skip it.
/// </summary>
public abstract class BaseChainStep : Component
{
    public enum SkipMode { Unskippable, SkipOnAnyInput, SkipOnButton, SkipOnEvent }
    public enum SkipType { Immediate, FastForward }
    public enum PlaySteps { Creating, Preparing, Playing, Waiting, Finished }
    public enum TimerType { Scaled, Unscaled }

    /// <summary>Determines how a playing step and its child steps are skipped.</summary>
    public readonly record struct SkipOverrideSettings(SkipType SkipType, float SkipSpeed);

    [Authored] protected ContinueMode continueMode;
    [Authored] protected float continueDelay;
    [Authored] protected TimerType timerType;
    [Authored] protected Button? continueButton = null;
    [Authored] protected SkipMode skipMode;
    [Authored] protected Button? skipButton = null;
    [Authored] protected SkipType skipType;
    /// <summary>Decides whether the step may be skipped. Null if it always may.</summary>
    [Authored] protected SkipChainOverride? skipChainOverride = null;
    [Authored] protected float skipSpeed = 3;
    [Authored] protected string stepName = "";
    [Authored] public SceneObject?[] ActivateOnPlay = [];
    [Authored] public SceneObject?[] DeactivateOnPlay = [];

    protected SkipOverrideSettings? activeSkipSettings;
    bool inputSetup, skipEvent, continueEvent;
    double continueTimer;

    public EventList OnStart { get; set; } = new();
    public EventList OnFinish { get; set; } = new();
    public EventList OnPrepared { get; set; } = new();
    public PlaySteps CurrentStep { get; private set; }
    public bool IsActive { get; protected internal set; }
    public bool IsSkipped { get; protected set; }
    public SkipMode GetSkipMode => skipMode;
    public SkipOverrideSettings? ActiveSkipSettings => activeSkipSettings;
    public bool AwaitInput => continueMode != ContinueMode.ContinueAutomatically;

    protected SkipOverrideSettings OwnSkip => new(skipType, skipSpeed);
    protected bool SkipsAtOnce => activeSkipSettings is { SkipType: SkipType.Immediate };
    /// <summary>The factor by which the step is fast-forwarded; 1 if it isn't.</summary>
    protected float SkipFactor => activeSkipSettings is { SkipType: SkipType.FastForward } skip ? skip.SkipSpeed : 1;

    public abstract void Create();
    public abstract void Prepare();
    public abstract IEnumerator Play(SkipOverrideSettings? skipSettings, float speed);
    /// <summary>Ends the step or speeds it up. If the settings are null, the step's own settings are used.</summary>
    public abstract void Skip(SkipOverrideSettings? skipSettings);
    /// <summary>Restores the state from before the chain was played.</summary>
    public abstract void Reset();
    public virtual void Validate() { }

    protected override void OnValidate() => Validate();

    public ContinueMode GetContinueMode() => continueMode;
    public void SetContinueMode(ContinueMode mode) => continueMode = mode;

    public virtual bool CanSkip() => IsActive && skipMode != SkipMode.Unskippable;

    public virtual bool TryFindSkippableStep(out BaseChainStep? skippableStep)
    {
        var canSkip = CanSkip();
        skippableStep = canSkip ? this : null;
        return canSkip;
    }

    /// <summary>Returns whether the player has requested a skip since the last call.</summary>
    public virtual bool DidSkipInputOccur()
    {
        if (skipChainOverride != null && !skipChainOverride.CanSkip()) return false;
        if (skipMode == SkipMode.SkipOnAnyInput && ChainInput.WentDown) SkipEvent();
        var skips = skipMode switch
        {
            SkipMode.Unskippable => false,
            SkipMode.SkipOnAnyInput or SkipMode.SkipOnButton or SkipMode.SkipOnEvent => skipEvent,
            _ => throw new NotSupportedException("skipMode not implemented: " + skipMode),
        };
        skipEvent = false;
        return skips;
    }

    /// <summary>Requests a skip. Ignored unless the step is playing.</summary>
    public virtual void SkipEvent() => skipEvent |= CurrentStep == PlaySteps.Playing;
    public virtual void ContinueEvent() => continueEvent = true;

    public virtual bool DidContinueInputOccur() => continueMode switch
    {
        ContinueMode.ContinueAutomatically => true,
        ContinueMode.ContinueOnAnyInput => CurrentStep == PlaySteps.Waiting && (ChainInput.WentDown || continueEvent),
        ContinueMode.ContinueAfterTime when activeSkipSettings is { SkipType: SkipType.FastForward, SkipSpeed: > 0 } skip =>
            Now > continueTimer + continueDelay / skip.SkipSpeed,
        ContinueMode.ContinueAfterTime => !IsActive || IsSkipped || Now > continueTimer + continueDelay,
        ContinueMode.ContinueOnButton or ContinueMode.ContinueOnEvent => continueEvent,
        // All valid modes are handled above.
        _ => throw new NotSupportedException("continueMode not implemented: " + continueMode),
    };

    double Now => timerType == TimerType.Scaled ? Time.Now : Time.Unscaled;

    /// <summary>Returns a text that tells developers what the step is waiting for. Empty if it isn't waiting.</summary>
    public string GetWaitDetails() => CurrentStep != PlaySteps.Waiting ? "" : continueMode switch
    {
        ContinueMode.ContinueOnAnyInput => " [Input]",
        ContinueMode.ContinueOnButton => " [Button]",
        ContinueMode.ContinueOnEvent => " [Event]",
        ContinueMode.ContinueAfterTime =>
            string.Create(CultureInfo.InvariantCulture, $" [T:{Math.Max(0, continueTimer + continueDelay - Now):0.#}]"),
        _ => "",
    };

    public virtual void SetStep(PlaySteps step)
    {
        CurrentStep = step;
        if (step == PlaySteps.Playing)
        {
            skipEvent = false;
            continueTimer = Now;
            SetupGameObjects();
        }
        if (step != PlaySteps.Preparing) return;
        continueEvent = false;
        IsSkipped = false;
        IsActive = false;
        activeSkipSettings = null;
        if (inputSetup) return;
        inputSetup = true;
        if (continueMode == ContinueMode.ContinueOnButton) ChainInput.Listen(continueButton, ContinueEvent);
        if (skipMode == SkipMode.SkipOnButton) ChainInput.Listen(skipButton, SkipEvent);
    }

    protected virtual void SetupGameObjects() => ChainInput.Switch(ActivateOnPlay, DeactivateOnPlay);

    /// <summary>Copies another step's name, events, and settings for waiting, skipping and activating objects.</summary>
    public void CopySettingsFrom(BaseChainStep? step)
    {
        if (step == null) return;

        continueMode = step.continueMode;
        continueDelay = step.continueDelay;
        timerType = step.timerType;
        continueButton = step.continueButton;
        skipMode = step.skipMode;
        skipButton = step.skipButton;
        skipType = step.skipType;
        skipSpeed = step.skipSpeed;
        stepName = step.stepName;
        ActivateOnPlay = step.ActivateOnPlay;
        DeactivateOnPlay = step.DeactivateOnPlay;
        OnStart = step.OnStart;
        OnFinish = step.OnFinish;
        OnPrepared = step.OnPrepared;
    }
}

/// <summary>Decides whether the player may skip a step.</summary>
public class SkipChainOverride : Component
{
    public virtual bool CanSkip() => true;
}
