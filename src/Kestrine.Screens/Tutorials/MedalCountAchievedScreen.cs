using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Tutorials;

/// <summary>What a number of stars has opened. The show is all there is: it ends by itself, or sooner by a tap.</summary>
public sealed class MedalCountAchievedScreen : UIDialog
{
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly Signal<FtueTriggerEvent> triggerSignal = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> ftueStateInvalidated = null!;

    [Authored] TamberText currentMedalCountText = null!;
    /// <summary>Covers that come with the collection.</summary>
    [Authored] SongInfoElement[] collectionUnlockedSongElements = [];
    [Authored] FlowChain sequenceChain = null!;
    /// <summary>What the player has reached, and then each thing that it opens.</summary>
    [Authored] GroupChainStep features = null!;
    [Authored] BaseChainStep introWithoutMedalsStep = null!, recordBoxStep = null!, socialStep = null!, leaderboardsStep = null!;
    [Authored] BaseChainStep collectionsStep = null!, shopStep = null!, medalChaseStep = null!;

    public void Setup(ShowFeatureUnlockedDialogAction actionTemplate)
    {
        currentMedalCountText.SetLoc(gradingSystem.CalculateTotalStarsFromSongs());
        ShowSongs();
        features.Steps.Clear();
        features.Steps.Add(introWithoutMedalsStep);
        Add(actionTemplate.unlockedRecordBox, recordBoxStep);
        Add(actionTemplate.unlockedSocial, socialStep);
        Add(actionTemplate.unlockedLeaderboards, leaderboardsStep);
        Add(actionTemplate.unlockedCollection, collectionsStep);
        Add(actionTemplate.unlockedShop, shopStep);
        Add(actionTemplate.unlockedMedalChase, medalChaseStep);
        sequenceChain.Reset();
    }

    /// <summary>The player's own, and then what there is to win.</summary>
    void ShowSongs()
    {
        var songs = userBeatmaps.Songs.Select(static song => song.template).OfType<BeatmapTemplate>()
            .Union(campaignSongsSystem.AllBeatmapsInUserCampaign);
        foreach (var (element, song) in collectionUnlockedSongElements.Zip(songs)) element.Setup(song);
    }

    void Add(bool isUnlocked, BaseChainStep step)
    {
        step.Object.Active = isUnlocked;
        if (isUnlocked) features.Steps.Add(step);
    }

    protected override IEnumerator TransitionIn()
    {
        triggerSignal.Dispatch(new(FtueTriggerEventType.OnBeforeMedalMilestoneShown));
        return sequenceChain.PlayCoroutine();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        Close();
    }

    protected override IEnumerator TransitionOut()
    {
        ftueStateInvalidated.Dispatch(default);
        return base.TransitionOut();
    }
}
