/*
 * Holds up the chain by adding up frame times in Play until WaitDuration is reached, while Skip
 * raises deltaMod to shorten the rest.
 */
using System.Collections;

namespace Quillon.UI.Animation.Chains;

public sealed class WaitChainStep : BaseChainStep
{
    [Authored] public float WaitDuration = 1;
    float deltaMod;

    public override void Create() { }
    public override void Prepare() { }
    public override void Reset() { }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        // If the parent is already being skipped, the wait is dropped entirely, even for a
        // fast-forward.
        if (skipSettings is not null) yield break;
        IsActive = true;
        deltaMod = 1;
        for (var elapsed = 0f; elapsed < WaitDuration; elapsed += Time.Delta * deltaMod * speed) yield return null;
        IsActive = false;
    }

    public override void Skip(SkipOverrideSettings? skipSettings)
    {
        if (IsSkipped) return;
        IsSkipped = true;
        var skip = skipSettings ?? OwnSkip;
        // An infinite factor ends the loop after the next frame. A skip speed of 4 turns 2
        // remaining seconds into 0.5.
        deltaMod = skip.SkipType == SkipType.Immediate ? float.PositiveInfinity : deltaMod * skip.SkipSpeed;
    }
}
