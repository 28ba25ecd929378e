using System.Collections;

namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Runs routines that code supplies. What skipping means is up to whoever does.</summary>
public sealed class CoroutineChainStep : GroupChainStep
{
    /// <summary>Good for one run; <see cref="ActionCall"/> makes a new one each time.</summary>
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
