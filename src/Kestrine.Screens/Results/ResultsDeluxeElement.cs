using System.Collections;

namespace Kestrine.Screens.Results;

/// <summary>The play was good enough for the song's deluxe version: from now on the player may win that.</summary>
public sealed class ResultsDeluxeElement : ResultsBaseAddonElement
{
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] SceneObject? deluxeAddToBoxRoot = null;
    /// <summary>Shows the notice for long enough to be read, and then hides it. If null, the notice stays.</summary>
    [Authored] FlowMotion? show = null;
    /// <summary>Says the same in short, beside what else the play has earned, and stays.</summary>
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
