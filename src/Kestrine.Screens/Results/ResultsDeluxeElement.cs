using System.Collections;

namespace Kestrine.Screens.Results;

/// <summary>Tells the player that this play was good enough to unlock the song's deluxe version, which they can win from now on.</summary>
public sealed class ResultsDeluxeElement : ResultsBaseAddonElement
{
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] SceneObject? deluxeAddToBoxRoot = null;
    /// <summary>Shows the notice until the player has had time to read it, and then hides it. If null, the notice stays.</summary>
    [Authored] FlowMotion? show = null;
    /// <summary>A short version of the notice about the deluxe song. It stays next to the play's rewards.</summary>
    [Authored] SceneObject? mark = null;

    bool isEarned;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        isEarned = result.DeluxeSongNowAvailableInGachaBox && featureFlags.DeluxeModeEnabled;
        GameObjectUtils.SetActiveIfExists(deluxeAddToBoxRoot, isEarned && !show);
        GameObjectUtils.SetActiveIfExists(mark, isEarned);
    }

    public override IEnumerator Show()
    {
        if (!isEarned || !show) yield break;
        GameObjectUtils.SetActiveIfExists(deluxeAddToBoxRoot, true);
        yield return show.PlayCoroutine(SequenceEventActions.PlayFromStart);
        GameObjectUtils.SetActiveIfExists(deluxeAddToBoxRoot, false);
    }
}
