using System.Collections;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Collection;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Menu;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Home;

/// <summary>The home screen, with the selected song and the play button.</summary>
public sealed class PlaySongScreen : UIScreen, IBackButtonHandler
{
    [Inject] readonly PlaySongScreenController controller = null!;
    [Inject] readonly PlaySongScreenModel model = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly SongCollectionController songCollectionController = null!;
    [Inject] readonly HomePopups popups = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly Signal<PlaySongScreenAnimationStart> animationStart = null!;
    [Inject] readonly Signal<PlaySongScreenAnimationEnd> animationEnd = null!;
    [Inject] readonly Signal<MainScreenEvent> mainScreen = null!;

    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] SongInfoElement collectedSongInfoElement = null!;
    [Authored] SongBestScoreElement? bestScoreElement = null;
    [Authored] UIButton playButton = null!;
    [Authored] UIButton? albumArtworkButton = null;
    /// <summary>Lets the player choose a version of the song. Hidden if there is only one.</summary>
    [Authored] UIButton? songTypeButton = null;
    [Authored] PlayRewardsElement playRewards = null!;
    /// <summary>Plays the animations of the last play's rewards.</summary>
    [Authored] FlowChain rewardsChain = null!;
    [Authored] CoroutineChainStep? addonRewardsStep = null;
    [Authored] FlowMotion animateInQuick = null!;
    [Authored] FlowMotion animateOut = null!;
    [Authored] FlowMotion? beatmapCollectedAnimation = null;
    /// <summary>Reminds the player that no song starts while all boxes are full.</summary>
    [Authored] FlowMotion? hardGatedReminderAnimation = null;
    [Authored] HardGateStatusElement? hardgateStatusElement = null;
    /// <summary>Brings in the record boxes for a new player, after a tutorial has announced them.</summary>
    [Authored] FlowMotion? ftueAnimateChallengeAndRecordBoxIn = null;
    /// <summary>Objects that are hidden while another screen lies above this one.</summary>
    [Authored] SceneObject[] elementsToShowHide = [];
    /// <summary>Canvases that aren't drawn while another screen lies above this one. Their objects stay active.</summary>
    [Authored] Canvas[] canvasElementsToShowHide = [];
    /// <summary>
    /// "HasStars" is always on, and "SeasonPassEnabled" if there are seasons. "ShowdownActive", "ShowdownBeatmap" and "UnlimitedEnergy" are
    /// always off.
    /// </summary>
    [Authored] FlowMultiToggle? state = null;

    CurrencyHUD currencyHud = null!;
    bool playSongScreenAnimationEventStarted;
    /// <summary>Whether a play's rewards are still being shown, even if the player has left the screen meanwhile.</summary>
    bool bringsRewards;
    /// <summary>The song that was just won, until it has reached the cover.</summary>
    BeatmapTemplate? collected;

    AbstractPlaySongScreenAddon[] Addons => field ??= Object.GetAllInChildren<AbstractPlaySongScreenAddon>(includeInactive: true);

    public override string AnalayticsTrackingName => "MainSongScreen";
    public CurrencyHUD CurrencyHud => currencyHud;
    public HardGateStatusElement? HardGateStatus => hardgateStatusElement;
    public UIRect CurrencyRewardSourceRect => playRewards.CurrencyRewardSourceRect;
    bool AllowAlbumArtworkButtonClickable =>
        featureFlags.ShufflePlayAlbumArtOpensSongCollection || featureFlags.ShufflePlayAlbumArtPlaysSong || featureFlags.DeluxeModeEnabled;
    public bool Animating => State is ScreenState.TransitioningIn or ScreenState.TransitioningOut;

    [Inject]
    void Listen(Signal<HYIDLoginChangedEvent> loginChanged) => loginChanged.Add(OnHYIDLoginChanged, this);

    /// <summary>Offers the free song that players may choose when they sign in.</summary>
    void OnHYIDLoginChanged(HYIDLoginChangedEvent change)
    {
        var isLoading = loadingScreenController.Covers;
        Logger.LogCh("UI", "PlaySongScreen got HYIDLoginChangedEvent, logged in:", change.LoggedIn, ", screen state:", State,
            ", showing loading:", isLoading);
        if (!change.LoggedIn || isLoading) return;
        if (State == ScreenState.Active)
        {
            Logger.LogCh("UI", "PlaySongScreen is active, trying to show any free song promos.");
            popups.ShowIfNotAlready();
        }
        else if (!controller.Active)
        {
            Logger.LogCh("UI", "PlaySongScreen is NOT active, switching to main tab.");
            mainScreen.Dispatch(default);
        }
    }

    protected override void OnCreated()
    {
        playButton.AddListener(PlaySong);
        albumArtworkButton.TryAddListener(HandleAlbumArtworkPressed);
        songTypeButton.TryAddListener(ChooseSongType);
        if (addonRewardsStep) addonRewardsStep.ActionCall = ShowAddonRewards;
        popups.Finished += TryDispatchPlaySongScreenAnimationEnd;
    }

    public void PlaySong() => controller.TryPlaySong();

    public void HandleAlbumArtworkPressed()
    {
        if (featureFlags.ShufflePlayAlbumArtOpensSongCollection) songCollectionController.Show();
        else if (featureFlags.ShufflePlayAlbumArtPlaysSong) PlaySong();
        else if (featureFlags.DeluxeModeEnabled) ChooseSongType();
    }

    void ChooseSongType() => screenManager!.RequestDialog<PlaySongScreenSongTypeSelect>(static dialog => dialog.Setup());

    protected override void OnDestroyed() => popups.Finished -= TryDispatchPlaySongScreenAnimationEnd;

    protected override IEnumerator InitialiseCoroutineInternal() => screenManager!.GetScreen<CurrencyHUD>(hud => currencyHud = hud!);

    public void SetSong(BeatmapTemplate? beatmap)
    {
        playButton.Object.Active = beatmap != null;
        songInfoElement.Object.Active = beatmap != null;
        if (beatmap == null) return;
        if (controller.Active) eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.SongWithSprial));
        songInfoElement.Setup(beatmap);
        if (songTypeButton)
        {
            songTypeButton.Interactable = featureFlags.DeluxeModeEnabled && deluxeBeatmaps.GetCompanionVersion(beatmap) != null;
            songTypeButton.Object.Active = songTypeButton.Interactable || beatmap.GetBeatmapType() == BeatmapVariantType.Promode;
        }
        if (bestScoreElement) bestScoreElement.SetBeatmap(beatmap, model.Score, model.Grade);
        if (!state) return;
        state["HasStars"] = true;
        state["UnlimitedEnergy"] = false;
        state["ShowdownBeatmap"] = false;
        state["ShowdownActive"] = false;
    }

    public void PlayChallengeAndRecordAnimateInFtueAnimations()
    {
        if (ftueAnimateChallengeAndRecordBoxIn) ftueAnimateChallengeAndRecordBoxIn.PlayFromStart();
    }

    public void PlayFastTransitionIn() => animateInQuick.PlayFromStart();

    /// <returns>False if the template has no animation for this.</returns>
    public bool TryRemindOfFullBoxes()
    {
        if (hardGatedReminderAnimation) hardGatedReminderAnimation.PlayFromStart();
        return hardGatedReminderAnimation;
    }

    public void ShowSongElements(bool show)
    {
        foreach (var element in elementsToShowHide) element.Active = show;
        foreach (var canvas in canvasElementsToShowHide) canvas.Enabled = show;
    }

    protected override IEnumerator TransitionIn()
    {
        animateOut.Skip();
        // Undoes the exit animation, which has faded out the whole screen. The entrance after a play only brings in some parts again.
        animateOut.RestoreToOriginalState();
        if (albumArtworkButton) albumArtworkButton.Interactable = AllowAlbumArtworkButtonClickable;
        foreach (var addon in Addons) addon.TransitionIn();
        if (state)
        {
            state["HasStars"] = true;
            state["SeasonPassEnabled"] = featureFlags.SeasonsEnabled;
        }

        var isFirst = !mainMenuModel.AnimateInFromSongShown;
        mainMenuModel.AnimateInFromSongShown = true;
        popups.IsHomeWanted |= isFirst;
        Logger.InfoCh("UI", "PlaySongScreen TransitionIn with type: ",
            popups.IsHomeWanted ? "ForceShowRewards"
            : popups.TriggersNothing ? "TriggerNothing"
            : "Normal");

        currencyHud.SetVisible(true, instant: isFirst);
        eventBus.Fire(new SetProfileElementVisibility(true, SkipAnimation: isFirst));
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.SongWithSprial));

        // If the player comes back at once, the rewards are still being shown.
        if (!bringsRewards) playRewards.Prepare(currencyHud);
        if (isFirst)
        {
            playSongScreenAnimationEventStarted = true;
            animationStart.Dispatch(default);
            playRewards.SetupTotalStarAudio();
        }

        while (loadingScreenController.Covers) yield return null;
        yield return animateInQuick.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    /// <summary>
    /// Shows the last play's rewards without locking the input. If the player leaves the screen, the remaining rewards arrive at once.
    /// </summary>
    IEnumerator BringRewards()
    {
        bringsRewards = true;
        try
        {
            rewardsChain.Play();
            while (rewardsChain.IsPlaying) yield return null;
            yield return playRewards.Settle();
        }
        finally { bringsRewards = false; }
        // The player may have left the screen meanwhile.
        if (State is not (ScreenState.Active or ScreenState.TransitioningIn)) yield break;
        foreach (var addon in Addons) addon.OnTransitionInComplete();
    }

    IEnumerator ShowAddonRewards()
    {
        foreach (var addon in Addons) yield return addon.ShowRewards(this);
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        model.BeatmapAchievementsSeen();
    }

    protected override void TransitionEnd()
    {
        base.TransitionEnd();
        if (State == ScreenState.Active && controller.Active) popups.ShowIfNotAlready(BringRewards());
    }

    void TryDispatchPlaySongScreenAnimationEnd()
    {
        if (!playSongScreenAnimationEventStarted) return;
        playSongScreenAnimationEventStarted = false;
        animationEnd.Dispatch(default);
    }

    protected override IEnumerator TransitionOut()
    {
        rewardsChain.Stop();
        TryDispatchPlaySongScreenAnimationEnd();
        foreach (var addon in Addons) addon.TransitionOut();
        animateInQuick.Skip();
        yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    /// <summary>Asks whether to end the game, since there is nothing behind the home screen.</summary>
    public bool OnBackButton()
    {
        BackButton?.QuitScreen();
        return true;
    }

    /// <summary>Shows how a song that was just won comes down onto the cover, and selects the song.</summary>
    public IEnumerator PlayBeatmapCollectedAnimation(BeatmapTemplate beatmap)
    {
        using var inputLock = eventBus.LockInteraction("BeatmapCollectedAnimation");
        collected = beatmap;
        collectedSongInfoElement.Setup(beatmap);
        collectedSongInfoElement.Object.Active = true;
        if (beatmapCollectedAnimation) yield return beatmapCollectedAnimation.PlayCoroutine(SequenceEventActions.PlayFromStart);
        SetCollectedBeatmapAsCurrentSong();
        collectedSongInfoElement.Object.Active = false;
    }

    /// <summary>
    /// Selects the song that was just won. Called at the end of its animation, or earlier by one of its steps. If the player has left the
    /// screen, the song is selected when they come back.
    /// </summary>
    public void SetCollectedBeatmapAsCurrentSong()
    {
        if (collected != null && controller.Active)
            controller.SetSong(collected, SongSelectSourceType.SongCollection, controller.PlayBeatmapAudioWhenCollectionAnimationComplete);
        collected = null;
    }
}
