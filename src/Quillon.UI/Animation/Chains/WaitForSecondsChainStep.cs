using System.Collections;

namespace Quillon.UI.Animation.Chains;

public sealed class WaitForSecondsChainStep : GroupChainStep
{
    [Authored] public float Delay;

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        IsActive = true;
        activeSkipSettings ??= skipSettings;
        for (var timer = 0f; timer < Delay && !SkipsAtOnce; timer += Time.Delta * SkipFactor)
            yield return null;
        IsActive = false;
    }

    /// <summary>Requests a skip. If skips are immediate, the step doesn't wait any more, even when the chain is played again.</summary>
    public override void SkipEvent()
    {
        if (skipType == SkipType.Immediate) Delay = 0;
        base.SkipEvent();
    }
}
