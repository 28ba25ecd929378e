using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Home;

/// <summary>The home tab. Shows the selected song, and starts it when the player presses the play button.</summary>
public sealed class PlaySongScreenController : IMenuTab
{
    [Inject] readonly PlaySongScreenModel model = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly IPlaySetups playSetups = null!;
    [Inject] readonly Signal<GotoRhythmGame_Event> gotoRhythmGame = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly Signal<ManualCalibrationRestartSongEvent> calibrationEnded = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly HomePopups popups = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;

    PlaySongScreen? screen;
    QLLocker? showMainElementsLocker;
    /// <summary>The time that was added to the player's pass while something covered the home screen.</summary>
    TimeSpan queuedHardGateTimespan;

    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Main;
    public MainMenuState State => MainMenuState.PlaySong;
    public bool Active { get; private set; }
    /// <summary>Whether the selected song stays as it is the next time that the home tab opens.</summary>
    public bool ShowSilently { get; set; }
    bool IMenuTab.OpensSilently => ShowSilently;
    /// <summary>
    /// Whether the music of a song that was just won starts as soon as its animation has ended. While a dialog is open, the music starts
    /// only when the dialog closes.
    /// </summary>
    public bool PlayBeatmapAudioWhenCollectionAnimationComplete => !gameCanvas.ShowingDialogs;
    public bool IsActiveAndAnimating => Active && screen && screen.Animating;
    public bool IsShowingPostTransitionPopup => popups.IsShowing;

    public ScreenState GetScreenState() => screen ? screen.State : ScreenState.Inactive;

    public IEnumerator ShowCoroutine()
    {
        if (Active)
        {
            Logger.ErrorCh("MainFlow", 0, GetType().Name, ".StartFlow() called while previous flow was still active.");
            yield break;
        }

        Active = true;
        calibrationEnded.AddUnique(PlayCurrentSong);
        yield return screenManager.GetScreen<PlaySongScreen>(loaded => screen = loaded);
        if (!screen || !Active) yield break;

        eventBus.Fire(new SetMainMenuVisibilityEvent(true));
        if (!ShowSilently)
            SetSong(model.CollectedBeatmapTemplate ?? model.CurrentBeatmapTemplate, model.SongSelectSourceType, playAudio: true);
        ShowSilently = false;
        // The screen may still be closing after the last visit.
        yield return screen.WaitUntilReady();
        if (!screen || !Active || !screen.CanEnter()) yield break;

        // Doesn't wait for the screen's entrance. After a play, it begins only when the loading screen has gone.
        screen.Enter(() =>
        {
            if (!Active) screen.TryClose();
        });

        // The menus stay covered until this routine ends, so it ends now if no added time has to be shown.
        if (queuedHardGateTimespan <= TimeSpan.Zero) yield break;
        // A tutorial may be shown instead of the screen.
        while (Active && screen && screen.IsAwaited) yield return null;
        if (Active && screen && screen.Object.ActiveInHierarchy) ShowQueuedHardGateAnimation();
    }

    /// <summary>Opens the home screen below the current screen, so that the player is at home when the current screen closes.</summary>
    public void OpenBeneath(MainMenuController menus)
    {
        if (Active) return;
        ShowSilently = true;
        coroutineRunner.StartCoroutine(menus.StartFlow(Tab, triggersNothing: true));
    }

    /// <summary>Ends the tab without closing its screen.</summary>
    public void End()
    {
        Active = false;
        ShowSilently = false;
    }

    public void Shutdown()
    {
        End();
        calibrationEnded.Remove(PlayCurrentSong);
        // If the screen's entrance is still running, the screen closes as soon as the entrance has ended.
        if (screen) screen.TryClose();
    }

    void PlayCurrentSong(ManualCalibrationRestartSongEvent _) => PlayCurrentSong();

    public void PlayCurrentSong()
    {
        if (model.CurrentBeatmapTemplate?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public void SetSong(BeatmapTemplate? beatmap, SongSelectSourceType source, bool playAudio)
    {
        var chosen = userBeatmaps.IsOwned(beatmap) ? beatmap : model.FindFirstPlayable();
        if (chosen != null) model.SetSong(chosen, source);
        if (screen) screen.SetSong(chosen);
        if (playAudio) PlayCurrentSong();
        ftueTriggers.Dispatch(new(FtueTriggerEventType.OnSongSelected));
    }

    /// <summary>Shows the popups that wait at home, after something new was won elsewhere.</summary>
    public void ShowPostTransitionPopupsIfNotAlready()
    {
        if (GetScreenState() == ScreenState.Active) popups.ShowIfNotAlready();
    }

    /// <summary>Shows a song that was just won, and selects it for the next play.</summary>
    public void TriggerPlaySongScreenCollectedAnimation(BeatmapTemplate beatmap)
    {
        model.CollectedBeatmapTemplate = beatmap;
        if (GetScreenState() is ScreenState.Active or ScreenState.TransitioningIn)
            coroutineRunner.StartCoroutine(screen!.PlayBeatmapCollectedAnimation(beatmap));
    }

    /// <summary>
    /// Hides the parts of the home screen that aren't needed below another screen. They are shown again when every such screen has released
    /// its token.
    /// </summary>
    public QLLocker.LockToken HideSongElements() =>
        (showMainElementsLocker ??= new(() => ShowSongElements(false), () => ShowSongElements(true))).Retain();

    void ShowSongElements(bool show)
    {
        if (!screen || !featureFlags.HidePlaySongScreenOnStarRoad) return;
        screen.ShowSongElements(show);
        eventBus.Fire(new SetMainMenuVisibilityEvent(show));
        eventBus.Fire(new SetProfileElementVisibility(show));
    }

    // The pass for playing with full boxes

    HardGateStatusElement? HardGateStatus => screen ? screen.HardGateStatus : null;

    /// <summary>Shows how much time was left on the pass before the given time was added.</summary>
    public void RewindHardGatePassBoughtAnimation(TimeSpan timeSpan)
    {
        if (HardGateStatus) HardGateStatus.PrepareToShowBoughtAnimation(timeSpan);
    }

    public Routine? ShowHardGatePassBoughtAnimationCoroutine(TimeSpan timeSpan) =>
        HardGateStatus ? HardGateStatus.PlayBoughtAnimation(timeSpan) : null;

    /// <summary>Remembers time that was added to the pass. Its animation plays when the home screen is visible again.</summary>
    public void AddQueuedHardGateTimespan(TimeSpan timeSpan) => queuedHardGateTimespan += timeSpan;

    public void ShowQueuedHardGateAnimation()
    {
        if (queuedHardGateTimespan <= TimeSpan.Zero) return;
        RewindHardGatePassBoughtAnimation(queuedHardGateTimespan);
        ShowHardGatePassBoughtAnimationCoroutine(queuedHardGateTimespan);
        queuedHardGateTimespan = TimeSpan.Zero;
    }

    /// <param name="onSuccess">Called just before the play starts. Not called as long as full boxes prevent the play.</param>
    public void TryPlaySong(Action<GameSetup>? gameSetupCallback = null, Action? onSuccess = null)
    {
        if (!hardGates.IsUserHardGated()) Play();
        // If the dialog has nothing to offer, a reminder on the home screen is enough.
        else if (hardGates.HardGateWatchAdToPlayEnabled || hardGates.HardGatePassShopBundleEnabled
            || !screen || !screen.TryRemindOfFullBoxes())
            screenManager.RequestDialog<CampaignBoxesFullHardGateDialog>(
                dialog => dialog.Setup(Play, ShowPostTransitionPopupsIfNotAlready));

        void Play()
        {
            onSuccess?.Invoke();
            if ((model.CollectedBeatmapTemplate ?? model.CurrentBeatmapTemplate) is { } beatmap) ToRhythmGame(beatmap, gameSetupCallback);
        }
    }

    public void ToRhythmGame(BeatmapTemplate beatmap, Action<GameSetup>? gameSetupCallback = null)
    {
        if (!campaignSongsSystem.IsUserPlayable(beatmap))
        {
            ShowDisabledSongAttemptScreen(beatmap);
            return;
        }
        var setup = playSetups.Create(beatmap);
        setup.SongSelectSource = model.SongSelectSourceType;
        gameSetupCallback?.Invoke(setup);
        gotoRhythmGame.Dispatch(new(setup));
    }

    public void ShowDisabledSongAttemptScreen(BeatmapTemplate beatmap) =>
        screenManager.ShowWarning(TamberLang.GetTranslator("attempt-play-disabled-song").Bind("name", beatmap.Song?.SongTitleLoc));
}
