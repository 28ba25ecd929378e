using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Play.Flow.Tutorials;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Results;

namespace Kestrine.Workshop.Bots;

/// <summary>
/// Plays the game from its first start on: passes the first questions, plays song after song, and opens the boxes that they bring, until
/// the player has what the setup asks for.
/// </summary>
public sealed partial class KestrineAutoRunner : RecordBoxRunner
{
    /// <summary>The longest time that a song can take, in seconds.</summary>
    const float LongestSong = 600;

    /// <summary>Before all slots are full, boxes are opened only if the number of boxes received so far is divisible by this.</summary>
    public int TestTempValue { get; private set; }
    /// <summary>
    /// Whether the bot goes on until it is stopped, and plays songs with simulated fingers. Otherwise it stops at the setup's goal, and
    /// every note counts as perfect.
    /// </summary>
    public bool PlaysForever { get; init; }
    public int SongsPlayed { get; private set; }

    KestrineAutoRunnerSetup? setup;
    bool? flawlessBefore;

    static DeviceSettings? Settings => Resolve<DeviceSettings>();
    static bool IsPlayBegun => Resolve<UserActiveRhythmGame>()?.ActiveGame != null;
    static GameController? Play => ResolveFromRhythmGameContext<GameController>();
    static bool IsHomeClear => FindOpen<PlaySongScreen>() && ResolveFromFrontendContext<HomePopups>() is { IsShowing: false }
        && Resolve<GameCanvas>() is { ShowingDialogs: false } && !IsLocked;

    public void Setup(KestrineAutoRunnerSetup setup) => this.setup = setup;

    public override IEnumerator Run()
    {
        var wanted = setup ??= new();
        ftueClearer = Routine.Start(FtueClearer());
        Time.Scale = wanted.SpeedMultiplier;
        TestTempValue = Random.Shared.Next(3, 10);

        if (wanted.CreateNewProfile)
        {
            yield return WaitUntil("The game didn't start", static () => AppContext.Exists && Resolve<LocalSaves>() != null);
            WipeProfile();
            yield return ShortPause();
        }

        yield return WaitUntil("The game never came to its songs",
            () => FindOpen<FtueSelectSongScreen>() || FindOpen<PlaySongScreen>() || Play, 2 * Patience);
        LikeAllSongs();
        yield return WaitUntil("The first steps never ended", () => !DealingWithFtue);
        if (FindOpen<FtueSelectSongScreen>()) yield return ChooseFirstSong();
        if (Play)
        {
            yield return PlaySongToEnd();
            yield return MoveFromResultsToHomescreen();
        }

        while (Running && (PlaysForever || !TestAutoRunnerComplete()))
        {
            var session = SessionContext.Current;
            // The round ends with the session, to which its boxes and songs belong.
            yield return new RoutineDriver(PlayRound(wanted), isOver: () => SessionContext.Current != session);
            yield return null;
        }

        yield return NavigateToDestination(wanted.EndDestination);
        yield return ShortPause();
        Stop();
    }

    /// <summary>Opens boxes, and plays a song.</summary>
    IEnumerator PlayRound(KestrineAutoRunnerSetup wanted)
    {
        Time.Scale = wanted.SpeedMultiplier;
        // After days without a play, there may be many popups on the home screen first.
        yield return WaitUntil("Home never became clear", () => IsHomeClear && !DealingWithFtue, 10 * Patience);
        if (wanted.AutomaticallyOpenChests && wanted.TargetType != KestrineAutoRunnerTargetType.AllChestSlotsFull)
            yield return ForceOpenRecordBoxes();
        if (FindSongToPlay() is not { } beatmap) yield break;
        ResolveFromFrontendContext<PlaySongScreenController>()!.SetSong(beatmap, SongSelectSourceType.SongCollection, playAudio: true);
        yield return ShortPause();
        yield return EnterSong();
        yield return PlaySongToEnd();
        yield return MoveFromResultsToHomescreen();
    }

    public override void Stop()
    {
        ftueClearer?.Stop();
        ftueClearer = null;
        StopListening();
        DealingWithFtue = false;
        Time.Scale = 1;
        if (flawlessBefore is { } before && Settings is { } settings) settings.Developer.DebugSettings_RhythmGameAllFlawless.Value = before;
        flawlessBefore = null;
        base.Stop();
    }

    /// <summary>Deletes everything that was saved and restarts, as if the game had never been played on this device.</summary>
    static void WipeProfile()
    {
        Resolve<LocalSaves>()!.Delete();
        Prefs.DeleteAll();
        Config.ResetConfigs();
        Resolve<Signal<RestartEvent>>()!.Dispatch(default);
    }

    static void LikeAllSongs()
    {
        var liked = Resolve<UserLikedBeatmaps>()!;
        BeatmapTemplate[] others =
            [.. Resolve<CampaignSongsSystem>()!.AllBeatmapsInUserCampaign.Where(beatmap => !liked.GetLikedBeatmapList().Contains(beatmap))];
        if (others.Length > 0)
            Resolve<IMorvicClient>()!.Execute(new UpdateLikedBeatmaps_MorvicAudit(Config.GameConfig.Root) { toAdd = others });
    }

    IEnumerator ChooseFirstSong()
    {
        yield return Press("No first song could be chosen", static () => FindIn<FtueSelectSongScreen, FtueSelectSongElement>());
        yield return ShortPause();
        yield return Press<FtueSelectSongScreen>("Play");
        yield return WaitUntil("The first song didn't begin", () => IsPlayBegun && Play);
    }

    public bool TestAutoRunnerComplete()
    {
        var slots = Boxes.GetActiveSlots();
        return setup!.TargetType switch
        {
            KestrineAutoRunnerTargetType.SpecificChestInSlot => slots.Exists(slot => slot.gachaBox?.box?.id == setup.SpecificChestId),
            KestrineAutoRunnerTargetType.AllChestSlotsFull => slots.TrueForAll(CampaignGachaBoxesSystem.SlotHasGachaBox),
            KestrineAutoRunnerTargetType.TotalMedals => Resolve<GradingSystem>()!.CalculateTotalStarsFromSongs() >= setup.TargetTotalStars,
            _ => false,
        } || !Resolve<CampaignSongsSystem>()!.GetUnownedBeatmapsInUserRankEnumerable().Any();
    }

    /// <summary>Returns the song with the lowest score; of several, the last one.</summary>
    static BeatmapTemplate? FindSongToPlay() => Resolve<UserBeatmaps>()!.Songs.AsEnumerable().Reverse()
        .MinBy(static owned => owned.HighestScore?.normalizedScore ?? 0)?.template;

    public IEnumerator NavigateToDestination(KestrineAutoRunnerDestination destination)
    {
        if (destination == KestrineAutoRunnerDestination.Homescreen)
            yield return ResolveFromFrontendContext<MainMenuController>()?.StartFlow(MainMenuModel.Tab.Main);
        if (destination != KestrineAutoRunnerDestination.ResultsScreen) yield break;
        yield return EnterSong();
        yield return PlaySongToEnd();
    }

    public IEnumerator EnterSong()
    {
        Logger.LogCh(Channel, "Entering rhythm game");
        yield return NavigateToDestination(KestrineAutoRunnerDestination.Homescreen);
        yield return null;
        // The press is repeated, since a popup on the home screen may have taken it.
        for (var end = Time.Now + Patience; !IsPlayBegun && Time.Now < end; end += Covered)
        {
            yield return WaitUntil("The first steps never ended", () => !DealingWithFtue);
            if (FindOpen<PlaySongScreen>() is { } home && Find(home, "Play") is { } play) yield return Finger.Tap(play);
            yield return null;
        }
        yield return WaitUntil("No song began", static () => IsPlayBegun && FindOpen<RhythmGameIntroHUD>());
    }

    public IEnumerator PlaySongToEnd()
    {
        Logger.LogCh(Channel, "Playing song to end");
        yield return WaitUntil("There is no play", static () => Play);
        var controller = Play!;
        var speed = Time.Scale;
        // Music is only played at normal speed.
        Time.Scale = 1;

        Bot? bot = null;
        if (PlaysForever) bot = new(DiSceneContext.Current!.Container);
        else
        {
            flawlessBefore ??= Settings!.Developer.DebugSettings_RhythmGameAllFlawless.Value;
            Settings!.Developer.DebugSettings_RhythmGameAllFlawless.Value = true;
            controller.OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
        }

        yield return WaitUntil("The loading screen stayed", static () => Resolve<LoadingScreenController>() is { Showing: false });
        yield return WaitOnFtueEvents();
        if (bot == null && controller.CurrentState == GameControllerState.SongIntro)
        {
            yield return WaitUntilScreenActive<RhythmGameIntroHUD>(30);
            controller.EndIntroAndStartGamePlay();
            yield return WaitUntil("The song didn't begin", () => controller.CurrentState == GameControllerState.Playing);
        }

        var skips = bot == null && (setup!.SkipRhythmGameplay || ResolveFromRhythmGameContext<GameBehaviourController>()!
            .GetGameBehaviour<FirstPlayGameBehaviour>() != null);
        // Skips to the end of the last note. That takes a moment, so it is repeated until the song is complete.
        while (skips && Running && controller && controller.CurrentState < GameControllerState.SongCompleteWaitingForResults)
        {
            yield return ShortPause();
            controller.SkipToEndOfSong();
        }

        yield return WaitUntil("The song never ended", () =>
        {
            bot?.PlayOn();
            return !controller || controller.CurrentState == GameControllerState.Results;
        }, LongestSong);

        Time.Scale = speed;
        SongsPlayed++;
        yield return ShortPause();
    }

    public IEnumerator MoveFromResultsToHomescreen()
    {
        yield return WaitUntilScreenActive<SongResultsScreen>(30);
        yield return PressButtonsUntilScreenClosed(FindOpen<SongResultsScreen>(), "Continue");
        yield return WaitUntilScreenActive<PlaySongScreen>(30);
        yield return ShortPause();
        yield return WaitOnFtueEvents();
    }

    public IEnumerator ForceOpenRecordBoxes()
    {
        var slots = Boxes.GetActiveSlots();
        var full = slots.Count(CampaignGachaBoxesSystem.SlotHasGachaBox);
        var isTime = full == slots.Count || Resolve<UserCampaignGachaBoxSlots>()!.Data.numBoxesAllocated % TestTempValue == 0
            || !Boxes.CanContributeToSlots();
        if (full > 0 && isTime && AreSlotsShown) yield return OpenAllSlots();
    }
}
