using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Home;

/// <summary>The features that have been unlocked.</summary>
public sealed class MedalCountAchievedScreenState : TypedFlowMultiToggle<MedalCountAchievedScreenState.State>
{
    public enum State
    {
        ShowRecordBox, ShowChallengesObsolete, ShowSocial, ShowLeaderboards, ShowSongs, ShowCollections, ShowShop, ShowMedalChase,
    }
}

/// <summary>Shows the features that the player's stars have unlocked. The dialog closes by itself, or earlier after a tap.</summary>
public sealed class MedalCountAchievedScreen : UIDialog
{
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly Signal<FtueTriggerEvent> triggerSignal = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> ftueStateInvalidated = null!;

    [Authored] TamberText currentMedalCountText = null!;
    /// <summary>The number of new songs, which is always 0: songs are unlocked by venues, and not by features.</summary>
    [Authored] TamberText? beatmapsUnlockedText = null;
    /// <summary>The covers that are shown when the collection is unlocked.</summary>
    [Authored] SongInfoElement[] collectionUnlockedSongElements = [];
    [Authored] FlowChain sequenceChain = null!;
    /// <summary>
    /// The group to which the steps for the unlocked features are added. If null, they are added to <see cref="sequenceChain"/> itself.
    /// </summary>
    [Authored] GroupChainStep? features = null;
    [Authored] BaseChainStep recordBoxStep = null!, socialStep = null!, leaderboardsStep = null!;
    [Authored] BaseChainStep? introWithoutMedalsStep = null;
    [Authored] BaseChainStep collectionsStep = null!, shopStep = null!, medalChaseStep = null!;
    /// <summary>Played after all other steps if the record boxes are unlocked, just before the home screen becomes visible again.</summary>
    [Authored] BaseChainStep? recordBoxOutroStep = null;

    [Authored] MedalCountAchievedScreenState? flowState = null;

    // Optional parts of a template's sequence
    [Authored] GachaBox2DElement? gachaBox2DElement = null;
    /// <summary>Placeholders for the animations of <see cref="gachaBox2DElement"/>.</summary>
    [Authored] ProxyChainStep? openBoxStep = null, closeBoxStep = null;
    /// <summary>Songs that can be won. They come in, rise, wait and sink together, in the steps <c>animateElements…</c>.</summary>
    [Authored] MedalCountAchievedSongElement[] recordBoxSongElements = [];
    [Authored] ParallelChainStep? animateElementsIn = null, animateElementsUp = null;
    [Authored] ParallelChainStep? animateElementsWait = null, animateElementsDown = null;
    [Authored] SceneObject? animateUpTarget = null, animateDownTarget = null;
    /// <summary>Scrolls a list from its end to its beginning.</summary>
    [Authored] CoroutineChainStep? scrollCoroutineStep = null;
    [Authored] ScrollView? scrollRect = null;
    /// <summary>In seconds.</summary>
    [Authored] float ScrollDelay = 0, ScrollDuration = 1;

    float scrollSkipMultiplier = 1;
    Action? onRewardsSeen;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (gachaBox2DElement && openBoxStep) openBoxStep.ProxyStep = gachaBox2DElement.OpenAnimation;
        if (gachaBox2DElement && closeBoxStep) closeBoxStep.ProxyStep = gachaBox2DElement.CloseAnimation;
        if (animateElementsIn && animateElementsUp && animateElementsWait && animateElementsDown && animateUpTarget && animateDownTarget)
            foreach (var element in recordBoxSongElements)
                element.SetupAnimations(
                    animateElementsIn, animateElementsUp, animateElementsWait, animateElementsDown, animateUpTarget, animateDownTarget);
        if (!scrollCoroutineStep || !scrollRect) return;
        scrollCoroutineStep.ActionCall = ScrollToTop;
        scrollCoroutineStep.SkipCallback = skip =>
        {
            if (skip is { SkipType: BaseChainStep.SkipType.FastForward } faster) scrollSkipMultiplier = faster.SkipSpeed;
        };
    }

    IEnumerator ScrollToTop()
    {
        for (var time = 0f; time < ScrollDelay + ScrollDuration; time += Time.Delta * scrollSkipMultiplier)
        {
            scrollRect!.NormalizedPosition = new(0, Math.Clamp((time - ScrollDelay) / ScrollDuration, 0, 1));
            yield return null;
        }
        scrollRect!.NormalizedPosition = Vector2.UnitY;
    }

    /// <summary>Called by the template's sequence when the background has appeared, since a tutorial may wait for that.</summary>
    public void OnTransitionedInBackgroundComplete() => triggerSignal.Dispatch(new(FtueTriggerEventType.OnBeforeMedalMilestoneShown));

    public void PulseBox()
    {
        if (gachaBox2DElement && gachaBox2DElement.OnRecordCollectedAnimation is { IsPlaying: false } pulse) pulse.PlayFromStart();
    }

    public void OnAllRewardsSeen() => onRewardsSeen?.Invoke();

    public void TriggerPlaySongScreenAnimations() => screenManager!.RequestScreen<PlaySongScreen>(home =>
    {
        if (home) home.PlayChallengeAndRecordAnimateInFtueAnimations();
        ftueStateInvalidated.Dispatch(default);
    }, lockInput: false);

    public void Setup(ShowFeatureUnlockedDialogAction? actionTemplate, Action? onRewardsSeen = null)
    {
        actionTemplate ??= new(Config.Root);
        this.onRewardsSeen = onRewardsSeen;
        scrollSkipMultiplier = 1;
        if (flowState) ShowState(actionTemplate);
        currentMedalCountText.SetLoc(gradingSystem.CalculateTotalStarsFromSongs());
        if (beatmapsUnlockedText)
            beatmapsUnlockedText.SetLoc(TamberLang.GetTranslator("milestone-screen-venue-new-songs-available").Bind("numSongs", 0));
        ShowSongs();
        if (actionTemplate.unlockedRecordBox) ShowSongsToWin();
        var steps = features ? features.Steps : sequenceChain.Steps;
        steps.Clear();
        Add(true, introWithoutMedalsStep);
        Add(actionTemplate.unlockedRecordBox, recordBoxStep);
        Add(actionTemplate.unlockedSocial, socialStep);
        Add(actionTemplate.unlockedLeaderboards, leaderboardsStep);
        Add(actionTemplate.unlockedCollection, collectionsStep);
        Add(actionTemplate.unlockedShop, shopStep);
        Add(actionTemplate.unlockedMedalChase, medalChaseStep);
        Add(actionTemplate.unlockedRecordBox, recordBoxOutroStep);
        sequenceChain.Reset();

        void Add(bool isDue, BaseChainStep? step)
        {
            if (isDue && step) steps.Add(step);
        }
    }

    void ShowState(ShowFeatureUnlockedDialogAction unlocked)
    {
        flowState!.Setup();
        flowState[MedalCountAchievedScreenState.State.ShowChallengesObsolete] = false;
        flowState[MedalCountAchievedScreenState.State.ShowSongs] = false;
        flowState[MedalCountAchievedScreenState.State.ShowRecordBox] = unlocked.unlockedRecordBox;
        flowState[MedalCountAchievedScreenState.State.ShowSocial] = unlocked.unlockedSocial;
        flowState[MedalCountAchievedScreenState.State.ShowLeaderboards] = unlocked.unlockedLeaderboards;
        flowState[MedalCountAchievedScreenState.State.ShowCollections] = unlocked.unlockedCollection;
        flowState[MedalCountAchievedScreenState.State.ShowShop] = unlocked.unlockedShop;
        flowState[MedalCountAchievedScreenState.State.ShowMedalChase] = unlocked.unlockedMedalChase;
    }

    /// <summary>Shows the player's own songs, and then those that can still be won.</summary>
    void ShowSongs()
    {
        var beatmaps = userBeatmaps.Songs.Select(static owned => owned.template).OfType<BeatmapTemplate>()
            .UnionBy(campaignSongsSystem.AllBeatmapsInUserCampaign, static beatmap => beatmap.Song);
        foreach (var (element, beatmap) in collectionUnlockedSongElements.Zip(beatmaps)) element.Setup(beatmap);
    }

    void ShowSongsToWin()
    {
        var beatmaps = campaignSongsSystem.AllBeatmapsInUserCampaign.OrderBy(userBeatmaps.IsOwned)
            .DistinctBy(static beatmap => beatmap.Song);
        foreach (var (element, beatmap) in recordBoxSongElements.Zip(beatmaps)) element.Setup(beatmap);
    }

    protected override IEnumerator TransitionIn() => sequenceChain.PlayCoroutine();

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

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        sequenceChain.Reset();
    }
}
