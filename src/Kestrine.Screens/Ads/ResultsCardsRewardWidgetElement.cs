/*
 * Draws a row of counters on the results screen, one for each song needed for the card offer, with
 * those already played switched on. Setup decides whether to show the row, rebuilds it, and picks
 * the counter that this play has filled. Show then plays that counter's animation, so it has to
 * come after Setup. Without the optional ad services the row stays hidden.
 */
using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Screens.Results;

namespace Kestrine.Screens.Ads;

/// <summary>Shows beside the results how many more songs the player must play until they can get cards by watching an ad.</summary>
public sealed class ResultsCardsRewardWidgetElement : ResultsBaseAddonElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject(Optional = true)] readonly UserVideoAds? userVideoAds = null;
    [Inject(Optional = true)] readonly LumoraVideoAdController? lumoraVideoAdController = null;

    [Authored] SceneObject? activeRoot = null;
    [Authored] ResultsCardsRewardWidgetCountElement? countElementPrefab = null;

    readonly List<ResultsCardsRewardWidgetCountElement> countElements = [];
    /// <summary>The animation of the counter that this play has filled.</summary>
    FlowMotion? countAnimation;

    /// <summary>
    /// A missing service, profile or setting counts as 0 songs, which creates no counters.
    /// </summary>
    int SongsNeeded => userVideoAds?.ActiveVideoAdsProfile?.bonusCardSettings?.numSongPlaysForBonusCards ?? 0;
    int SongsPlayed => userVideoAds?.BonusCardsSongProgressCount ?? 0;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        countAnimation = null;
        // Comparing with true makes a missing service, which gives null, count as no.
        var isShown = userVideoAds?.ShouldBonusCardsWidgetBeShownOnResultsScreen == true
            && lumoraVideoAdController?.IsAdAvailableForBonusCards == true;
        GameObjectUtils.SetActiveIfExists(activeRoot, isShown);
        if (!isShown) return;
        CreateElements();
        // The index of the last filled counter. With 3 songs needed and 2 played it is 1, the
        // second counter. With no counters or no songs played it is -1, which the check below
        // rejects.
        var filled = Math.Min(countElements.Count, SongsPlayed) - 1;
        // Animates only if this play raised the count within the needed range. Going from 1 to 2
        // of 3 passes, as 1 < 2. Going from 3 to 4 doesn't, as 3 < 3 is false.
        if (result.PreviousBonusCardsSongProgressCount < Math.Min(SongsNeeded, SongsPlayed) && filled >= 0)
            countAnimation = countElements[filled].AchievedAnimation;
    }

    public override IEnumerator Show()
    {
        if (countAnimation) yield return countAnimation.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    public void CreateElements()
    {
        // Removes the earlier row first, so that repeated setups don't add up.
        CleanupElements();
        if (!countElementPrefab) return;
        countElementPrefab.Object.Active = true;
        for (var i = 0; i < SongsNeeded; i++)
        {
            var element = vantorFactory.InstantiateFromPrefab(countElementPrefab, countElementPrefab.Object.Parent)!;
            element.Setup(i < SongsPlayed);
            countElements.Add(element);
        }
        // The prefab is active only while it is copied. Its copies sit beside it under the same
        // parent, so it would otherwise look like one more counter.
        countElementPrefab.Object.Active = false;
    }

    public void CleanupElements()
    {
        foreach (var element in countElements) element.Object.Destroy();
        countElements.Clear();
    }
}

public sealed class ResultsCardsRewardWidgetCountElement : UIElement
{
    /// <summary>Shown if the song that this element stands for has been played.</summary>
    [Authored] SceneObject? activeRoot = null;
    [Authored] FlowMotion? achievedAnimation = null;

    public FlowMotion? AchievedAnimation => achievedAnimation;

    public void Setup(bool enabled) => GameObjectUtils.SetActiveIfExists(activeRoot, enabled);
}
