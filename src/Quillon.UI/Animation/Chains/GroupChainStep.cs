/*
 * Runs the children in list order inside its own Play routine, so each one is played, waited for
 * and finished before the next begins. ActiveStep is the child in progress, and the skip queries
 * go through it to reach nested steps. A skip of the group is kept in activeSkipSettings, which
 * later children receive when they are played.
 */
using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>A step that plays its child steps one after another.</summary>
public class GroupChainStep : MultiChainStep
{
    [Authored] float delayBetween = 0;

    public BaseChainStep? ActiveStep { get; private set; }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        Begin(skipSettings);
        // Iterates over a copy, as the list may change between frames. Children destroyed
        // meanwhile are caught by the null checks.
        foreach (var step in Present.ToArray())
        {
            if (step == null) continue;
            ActiveStep = step;
            step.OnStart.Invoke();
            step.SetStep(PlaySteps.Playing);
            yield return step.Play(activeSkipSettings, speed);
            if (step == null) continue;

            step.SetStep(PlaySteps.Waiting);
            while (step != null && !step.DidContinueInputOccur()) yield return null;
            if (step == null) continue;

            step.OnFinish.Invoke();
            step.SetStep(PlaySteps.Finished);
            // Also runs after the last child. With a delay of 1 and a fast-forward speed of 4, it
            // takes a quarter of a second.
            for (var waited = 0f; waited < delayBetween && !SkipsAtOnce; waited += Time.Delta * SkipFactor) yield return null;
        }

        ActiveStep = null;
        IsSkipped = false;
        IsActive = false;
    }

    public override bool TryFindSkippableStep(out BaseChainStep? skippableStep)
    {
        if (base.TryFindSkippableStep(out skippableStep)) return true;
        return ActiveStep != null && ActiveStep.TryFindSkippableStep(out skippableStep);
    }

    public override bool DidSkipInputOccur() =>
        ActiveStep != null && ActiveStep.CanSkip() ? ActiveStep.DidSkipInputOccur() : base.DidSkipInputOccur();

    public override void Reset()
    {
        ActiveStep = null;
        base.Reset();
    }
}
