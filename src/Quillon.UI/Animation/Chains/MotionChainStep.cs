/*
 * Drives an AnimSequencer through the stages of a chain step. Play either finishes the sequence at
 * once, fast-forwards it, plays it to its end, or starts it and waits only for the continue delay.
 * Skip acts on the sequence while it runs, and is also what Play uses to finish it at once.
 */
using System.Collections;

namespace Quillon.UI.Animation.Chains;

/// <summary>A step that plays a sequencer.</summary>
public class MotionChainStep : BaseChainStep
{
    [Authored] SequenceEventActions playDirection = default;
    [Authored] AnimSequencer? animSequencer = null;
    [Authored] float playbackSpeed = 1;

    public AnimSequencer? AnimSequencer => animSequencer;
    public void SetPlaybackSpeed(float speed) => playbackSpeed = speed;

    /// <summary>Keeps the sequencer from playing by itself: only the chain plays it.</summary>
    public override void Validate()
    {
        if (animSequencer != null) animSequencer.Settings.PlayOnRequest(buildAhead: false);
    }

    public override void Create()
    {
        // Create can be called repeatedly, by PreCache and again by each run of the chain, so an
        // existing sequence is kept.
        if (animSequencer != null && !animSequencer.IsCreated) animSequencer.Create(true);
    }

    public override void Prepare()
    {
        if (animSequencer != null) animSequencer.Prepare();
    }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        if (animSequencer == null) yield break;
        IsActive = true;
        // The factors multiply: a speed of 2 and a playbackSpeed of 1.5 give 3, and a fast-forward
        // speed of 3 then makes it 9.
        speed *= playbackSpeed;

        if (skipSettings is { SkipType: SkipType.Immediate })
        {
            // The sequence must be started before the skip, because Skip leaves a sequencer alone
            // that isn't playing.
            AnimSequencer.TriggerFromEvent(animSequencer, playDirection, speed);
            Skip(skipSettings);
        }
        else if (skipSettings is { } skip) yield return animSequencer.PlayCoroutine(playDirection, speed * skip.SkipSpeed);
        else if (continueMode != ContinueMode.ContinueAfterTime) yield return animSequencer.PlayCoroutine(playDirection, speed);
        else
        {
            // Here the delay decides the step's length, not the sequence: with a delay of 0.5, a
            // sequence of 2 seconds runs on into the next step. The delay counts from
            // SetStep(Playing), and a skip ends it early.
            AnimSequencer.TriggerFromEvent(animSequencer, playDirection, speed);
            while (!DidContinueInputOccur()) yield return null;
        }

        IsActive = false;
    }

    public override void Skip(SkipOverrideSettings? skipSettings)
    {
        // Without this check, a second fast-forward would multiply the time scale again, for
        // example from 3 to 9.
        if (IsSkipped) return;
        IsSkipped = true;
        if (animSequencer == null || !animSequencer.IsPlaying) return;
        var skip = skipSettings ?? OwnSkip;
        var sequence = animSequencer.Sequence!;
        if (skip.SkipType == SkipType.FastForward) sequence.TimeScale *= skip.SkipSpeed;
        // An endless loop has no end to jump to, and the chain would wait for it forever.
        else if (float.IsInfinity(sequence.FullDuration)) sequence.Pause();
        else animSequencer.Skip();
    }

    public override void Reset()
    {
        if (animSequencer != null) animSequencer.Clean();
    }
}

public sealed class UIAnimChainStep : MotionChainStep;
