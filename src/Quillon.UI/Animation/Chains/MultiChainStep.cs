/*
 * Passes the stages of a step on to its children and keeps the skip state that derived steps
 * share. Derived steps call Begin at the start of Play and hand activeSkipSettings to each child
 * they play. Skip therefore reaches the playing children directly, and the later ones through
 * their Play call.
 */
namespace Quillon.UI.Animation.Chains;

/// <summary>A step that is made of other steps.</summary>
public abstract class MultiChainStep : BaseChainStep
{
    [Authored] protected List<BaseChainStep?> steps = [];

    /// <summary>The child steps. The list may be changed while the step isn't playing.</summary>
    public List<BaseChainStep?> Steps => steps;

    /// <summary>The child steps that haven't been destroyed.</summary>
    protected IEnumerable<BaseChainStep> Present => steps.Where(step => step != null)!;

    public override void Create()
    {
        foreach (var step in Present)
        {
            step.SetStep(PlaySteps.Creating);
            step.Create();
        }
    }

    public override void Prepare()
    {
        // Goes backwards so that the first child's start state remains if several children have
        // the same target.
        foreach (var step in Present.Reverse())
        {
            step.SetStep(PlaySteps.Preparing);
            step.Prepare();
            step.OnPrepared.Invoke();
        }
    }

    public override void Validate()
    {
        foreach (var step in Present) step.Validate();
    }

    public override void Reset()
    {
        foreach (var step in Present) step.Reset();
    }

    public override void Skip(SkipOverrideSettings? skipSettings)
    {
        if (IsSkipped) return;
        // Without settings from the caller, the group uses its own if it may be skipped. Otherwise
        // this stays null: only children that can be skipped are, each by its own settings, and
        // the group isn't marked as skipped.
        activeSkipSettings = skipSettings ?? (CanSkip() ? OwnSkip : null);
        foreach (var step in Present)
        {
            if (step.CurrentStep == PlaySteps.Playing && (activeSkipSettings is not null || step.CanSkip())) step.Skip(activeSkipSettings);
        }
        IsSkipped = activeSkipSettings is not null;
    }

    protected void Begin(SkipOverrideSettings? skipSettings)
    {
        IsActive = true;
        // Settings already in force win over the passed ones. SetStep(Preparing) clears them for
        // the next run.
        activeSkipSettings ??= skipSettings;
        IsSkipped = activeSkipSettings is not null;
    }
}
