using System.Collections;

namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Runs routines that are set in code. <see cref="SkipCallback"/> decides what skipping does.</summary>
public sealed class CoroutineChainStep : GroupChainStep
{
    /// <summary>Can only be run once; <see cref="ActionCall"/> creates a new routine each time.</summary>
    public IEnumerator? Action { get; set; }
    public Func<IEnumerator>? ActionCall { get; set; }
    public Action<SkipOverrideSettings?>? SkipCallback { get; set; }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        IsActive = true;
        if (Action is not null)
            yield return Action;
        if (ActionCall is not null)
            yield return ActionCall();
        IsActive = false;
    }

    public override void Skip(SkipOverrideSettings? skipSettings)
    {
        SkipCallback?.Invoke(skipSettings);
        base.Skip(skipSettings);
    }
}
