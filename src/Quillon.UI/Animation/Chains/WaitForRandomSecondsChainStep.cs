/*
 * Waits for a random time, which each Play draws anew by interpolating between DelayMin and
 * DelayMax, and is active only meanwhile.
 */
using System.Collections;

namespace Quillon.UI.Animation.Chains;

public sealed class WaitForRandomSecondsChainStep : GroupChainStep
{
    [Authored] public float DelayMin;
    [Authored] public float DelayMax;

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        IsActive = true;
        yield return new WaitSeconds(float.Lerp(DelayMin, DelayMax, Random.Shared.NextSingle()));
        IsActive = false;
    }
}
