using System.Collections;

namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Calls an action, and ends at once.</summary>
public sealed class ActionChainStep : GroupChainStep
{
    public Action? Action { get; set; }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        Action?.Invoke();
        yield break;
    }
}
