using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Home;

/// <summary>The home tab: shows the song in focus, and turns a press of Play into a play.</summary>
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
    /// <summary>Time to play on with full boxes that was won while something lay over home.</summary>
    TimeSpan queuedHardGateTimespan;

    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Main;
    public MainMenuState State => MainMenuState.PlaySong;
    public bool Active { get; private set; }
    /// <summary>Whether the next opening leaves the selected song as it is.</summary>
    public bool ShowSilently { get; set; }
    bool IMenuTab.OpensSilently => ShowSilently;
    /// <summary>False while something lies over home: it has music of its own, and gives way to home's when it goes.</summary>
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
        // The screen may still be leaving from the last visit.
        yield return screen.WaitUntilReady();
        if (!screen || !Active || !screen.CanEnter()) yield break;

        // The caller doesn't wait for the transition: after a play, it only begins when the loading screen has gone, and takes its time.
        screen.Enter(() =>
        {
            if (!Active) screen.TryClose();
        });

        // Ends at once if there is nothing to show, since the menus stay covered until then.
        if (queuedHardGateTimespan <= TimeSpan.Zero) yield break;
        // A lesson may be shown instead of the screen.
        while (Active && screen && screen.IsAwaited) yield return null;
        if (Active && screen && screen.Object.ActiveInHierarchy) ShowQueuedHardGateAnimation();
    }

    /// <summary>Opens the home screen below the current one, so that the player is there when that closes.</summary>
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
        // A screen that is still coming in closes as soon as it has arrived.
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

    /// <summary>To be called after something new was won elsewhere.</summary>
    public void ShowPostTransitionPopupsIfNotAlready()
    {
        if (GetScreenState() == ScreenState.Active) popups.ShowIfNotAlready();
    }

    /// <summary>Shows a song that was just won. A play starts with it from now on.</summary>
    public void TriggerPlaySongScreenCollectedAnimation(BeatmapTemplate beatmap)
    {
        model.CollectedBeatmapTemplate = beatmap;
        if (GetScreenState() is ScreenState.Active or ScreenState.TransitioningIn)
            coroutineRunner.StartCoroutine(screen!.PlayBeatmapCollectedAnimation(beatmap));
    }

    /// <summary>
    /// For a screen that covers this one: all that isn't needed below it is gone until the last such screen releases its token.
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

    // Time to play on with full boxes

    HardGateStatusElement? HardGateStatus => screen ? screen.HardGateStatus : null;

    /// <summary>Shows how much time was left before the given time was won.</summary>
    public void RewindHardGatePassBoughtAnimation(TimeSpan timeSpan)
    {
        if (HardGateStatus) HardGateStatus.PrepareToShowBoughtAnimation(timeSpan);
    }

    public Routine? ShowHardGatePassBoughtAnimationCoroutine(TimeSpan timeSpan) =>
        HardGateStatus ? HardGateStatus.PlayBoughtAnimation(timeSpan) : null;

    /// <summary>Adds time whose animation plays when the home screen is visible again.</summary>
    public void AddQueuedHardGateTimespan(TimeSpan timeSpan) => queuedHardGateTimespan += timeSpan;

    public void ShowQueuedHardGateAnimation()
    {
        if (queuedHardGateTimespan <= TimeSpan.Zero) return;
        RewindHardGatePassBoughtAnimation(queuedHardGateTimespan);
        ShowHardGatePassBoughtAnimationCoroutine(queuedHardGateTimespan);
        queuedHardGateTimespan = TimeSpan.Zero;
    }

    /// <param name="onSuccess">Called just before the play starts, once no full boxes prevent it.</param>
    public void TryPlaySong(Action<GameSetup>? gameSetupCallback = null, Action? onSuccess = null)
    {
        if (!hardGates.IsUserHardGated()) Play();
        // With nothing to offer, a dialog would only be in the way to the boxes.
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
