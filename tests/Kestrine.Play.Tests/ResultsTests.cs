/*
 * Plays songs in the whole headless game and checks what happens around their end: results,
 * failing, continuing, retrying and moving on to the next song. Most tests go to the home screen,
 * dispatch GotoRhythmGame_Event, wait for the intro, and let frames run until a screen can be
 * used. GoStraightToResults skips the rest of a song when its notes don't matter. The screens are
 * looked up again at each access, because they come and go while frames run. Each wait has a limit
 * in seconds of game time, and fails the test when it is exceeded.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Continue;
using Kestrine.Screens.Home;
using Kestrine.Screens.Play;
using Kestrine.Screens.Profile;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shuffle;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Play.Tests;

public sealed class ResultsTests : PlayedGame
{
    /// <summary>
    /// Null while no results screen is on the canvas. Wait conditions therefore test it with a
    /// pattern before they call CanClose.
    /// </summary>
    static SongResultsScreen? Results => Session.Resolve<GameCanvas>()!.Screens.OfType<SongResultsScreen>().FirstOrDefault();

    [Fact]
    public void The_stage_of_a_finished_song_is_hidden_when_the_player_leaves_the_results()
    {
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Config.SongConfig.Beatmaps[0])));
        AwaitIntro();
        // The camera is kept in a local variable, because Play refers to whichever scene is
        // current, and this one goes away later in the test.
        var stage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        // The song has to be under way before it is cut short, so the bot plays until the state is
        // Playing.
        Run(new(Play), static () => Controller.CurrentState == GameControllerState.Playing, 20);
        Controller.GoStraightToResults();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);
        Assert.NotEqual(0, stage.LayerMask);
        // The player doesn't own this song, so the score doesn't count, and gives no rewards.
        Assert.False(Results!.GetAllInChildren<UIButton>(true).First(static button => button.Name == "ShareScore").Object.Active);
        Assert.Empty(Results!.GetAllInChildren<CurrencyGainedResultElement>());
        Results!.OnBackButton();
        // No frame runs between the back button and this check, so the stage must be hidden at
        // once, and not only when its scene is unloaded.
        Assert.Equal(0, stage.LayerMask);
        // A destroyed object converts to false although the reference itself isn't null. This
        // waits until the stage is really gone.
        Run(null, () => !stage, 60);
    }

    /// <summary>
    /// Null unless the home screen is active, so a screen that is still opening or closing doesn't
    /// count as being home.
    /// </summary>
    static PlaySongScreen? Home => Session.Resolve<GameCanvas>()!.Screens.OfType<PlaySongScreen>()
        .FirstOrDefault(static screen => screen && screen.State == ScreenState.Active);
    static ShufflePlayModel Shuffle => Session.Resolve<ShufflePlayModel>()!;

    /// <summary>
    /// Returns only once the home screen is active. Callers rely on this when they read
    /// Shuffle.CurrentBeatmap right afterwards.
    /// </summary>
    static void ComeHome()
    {
        Session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
        Run(null, static () => Home != null, 60);
    }

    /// <summary>
    /// Leaves the game on a results screen that can be closed, after a play of the song that is
    /// selected on the home screen. Anything that should influence the results, such as full boxes,
    /// has to be prepared before this call.
    /// </summary>
    static void PlayToResults()
    {
        Session.Resolve<UserBeatmaps>()!.Songs[0].PlayedCount = 4;
        ComeHome();
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Shuffle.CurrentBeatmap!.template!)));
        AwaitIntro();
        Run(new(Play), static () => Controller.CurrentState == GameControllerState.Playing, 20);
        Controller.GoStraightToResults();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);
    }

    /// <summary>
    /// While one play replaces another, the scene context, its controller or both can be missing or
    /// already destroyed. Each is therefore checked for null and for being alive before the state
    /// is read.
    /// </summary>
    static void AwaitIntro() => Run(null, static () => DiSceneContext.Current is { } play && play
        && play.Container.Resolve<GameController>() is { } game && game && game.CurrentState == GameControllerState.SongIntro, 60);

    /// <summary>
    /// Finds a button of the results by its object name. It throws if there is no results screen or
    /// no such button.
    /// </summary>
    static void Press(string button) => Results!.GetAllInChildren<UIButton>().First(found => found.Name == button).OnTapped();

    [Fact]
    public void A_failed_song_ends_if_the_player_cannot_pay_for_continuing()
    {
        ComeHome();
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Shuffle.CurrentBeatmap!.template!)));
        AwaitIntro();
        var gems = Session.Resolve<UserCurrencies>()!;
        // The player can afford the price when the offer appears, so the offer can be accepted.
        // The gems are only taken away after the tap.
        gems.Set(gems.HardCurrencyDefinition, 10_000, null);
        bool hasResumed = false, hasEnded = false;
        // After three checkpoints, continuing the song costs gems.
        Play.Resolve<Func<IRhythmGameFlowListener>>()!().ShowGameFailed(() => hasResumed = true, () => hasEnded = true, 3);
        AwaitOffer().OnTapped();
        // The balance drops to 0 after the tap but before another frame runs, so the payment meets
        // an empty account.
        gems.Set(gems.HardCurrencyDefinition, 0, null);
        // Any command would do here. It stores the profile with the changed gems.
        Session.Resolve<IMorvicClient>()!.Execute(
            new SetFtueFlag_MorvicAudit(Config.Root) { Flag = Config.GameConfig.FtueFlags.First(), Value = true });
        // Waits for either callback, so that a wrong outcome fails at the comparison below and not
        // as a timeout.
        Run(null, () => hasResumed || hasEnded, 10);
        Assert.Equal((false, true), (hasResumed, hasEnded));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_results_say_whether_all_boxes_are_full(bool areFull)
    {
        // The boxes are filled before the song is played. The other case leaves them alone and
        // expects the element to exist but be inactive, which is why the lookup passes true.
        if (areFull) Gallery.Play.HardGateConfig.FillBoxes(Session);
        PlayToResults();
        Assert.Equal(areFull, Results!.GetAllInChildren<ResultsFullBoxesElement>(true).Single().Object.Active);
    }

    [Fact]
    public void The_results_show_when_the_next_box_can_be_opened_if_all_boxes_are_full()
    {
        Gallery.Play.HardGateConfig.FillBoxes(Session);
        PlayToResults();
        var slot = Session.Resolve<CampaignGachaBoxesSystem>()!.GetActiveSlots()[2];
        var text = Results!.GetAllInChildren<ResultsFullBoxesElement>(true).Single().Object.FindInChildren("Text")!.Get<TamberText>()!;
        (slot.countingDown, slot.countingDownEndTime) = (true, Session.Resolve<IMorvicTime>()!.ExecutionTimestamp.AddMinutes(12.5));
        // The slot has 12.5 minutes left. The extra half minute keeps the text at 12m while the
        // few seconds of this wait pass.
        Run(null, () => text.Text.Contains("12m"), 5);
        // With an end that equals its start, the countdown is over, and the text must no longer
        // contain a digit.
        slot.countingDownEndTime = slot.countingDownStartTime;
        Run(null, () => !text.Text.Any(char.IsDigit), 5);
    }

    /// <summary>Waits until the player is offered to continue a failed song for a price. Returns the button that accepts this.</summary>
    static UIButtonText AwaitOffer()
    {
        RhythmGameContinueScreen? offer = null;
        // The screen must be able to close and the interaction lock must be released. Only then is
        // the offer ready for a tap.
        Run(null, () => (offer = Session.Resolve<GameCanvas>()!.Object.GetInChildren<RhythmGameContinueScreen>()) is { } screen
            && screen && screen.CanClose() && !Session.Resolve<InteractionLocker>()!.Locked, 30);
        return offer!.GetAllInChildren<UIButtonText>().First(static button => button.Object.Name.StartsWith("Continue"));
    }

    [Fact]
    public void The_price_for_continuing_is_reset_when_a_song_restarts()
    {
        ComeHome();
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Shuffle.CurrentBeatmap!.template!)));
        AwaitIntro();
        var gems = Session.Resolve<UserCurrencies>()!;
        gems.Set(gems.HardCurrencyDefinition, 10_000, null);
        // All failures go through this one listener. The price rises from one failure to the next,
        // so a new listener for each call wouldn't show that HandleGameIntro resets it.
        var flow = Play.Resolve<Func<IRhythmGameFlowListener>>()!();
        // Fails the song once, accepts the offer, and returns the price that the button showed.
        // The price is read before the tap, and the wait for the resume keeps two failures from
        // overlapping.
        string Fail()
        {
            var hasResumed = false;
            flow.ShowGameFailed(() => hasResumed = true, static () => { }, 3);
            var button = AwaitOffer();
            var price = button.GetInChildren<TamberText>()!.Text;
            button.OnTapped();
            Run(null, () => hasResumed, 10);
            return price;
        }

        // The calls run from left to right, so the first failure costs 10 and the second 20. After
        // the intro is handled again, the price is back at 10.
        Assert.Equal(("10", "20"), (Fail(), Fail()));
        flow.HandleGameIntro();
        Assert.Equal("10", Fail());
    }

    /// <summary>Holds that end in a swipe are judged twice. If a note is played again, it is judged once more.</summary>
    [Theory]
    [InlineData(SoftFailOverride.ForceOn)]
    [InlineData(SoftFailOverride.ForceOff)]
    public void The_rules_accept_the_note_counts_of_a_finished_play(SoftFailOverride softFail)
    {
        ComeHome();
        Config.GameConfig.Gameplay.validationEnabled = true;
        Session.Resolve<UserPlayerCustomisations>()!.Cmd_SetAccuracyText(true);
        Settings.Developer.DebugSettings_SoftFailOverride.Value = softFail;
        // The song needs more than five holds that end in a swipe, since the test uses the first
        // and the third of them.
        var song = Config.SongConfig.Beatmaps.First(static beatmap =>
            beatmap.GetInteractionData().Count(static note => note.IsDrag() && note.HasFlick()) > 5);
        // The song must be owned for the play to count, which the check of PlayedCount at the end
        // relies on.
        var owned = Session.Resolve<UserBeatmaps>()!.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.Cheat);
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(Session.Resolve<PlaySetups>()!.Create(song)));
        AwaitIntro();
        HoldFlickInteraction[] holds = [.. Play.Resolve<GameInteractionController>()!.Interactions.OfType<HoldFlickInteraction>()];
        var isPaused = false;
        // The bot gets no error value for the third hold, and 0 for all other notes. With
        // ForceOff, the run ends in the Failed state. With ForceOn, it goes on to the results.
        Run(new(Play) { Error = note => note == holds[2] ? null : 0 }, () =>
        {
            if (Controller.CurrentState == GameControllerState.Failed) return true;
            // The game is paused and resumed exactly once, during the first hold. At all other
            // times, only the results screen ends the run.
            if (isPaused || !holds[0].IsTouching) return Results is { } screen && screen.CanClose();
            isPaused = true;
            Controller.HandlePause();
            Controller.OnResumeButtonPressed();
            return false;
        });
        if (softFail == SoftFailOverride.ForceOff)
        {
            AwaitOffer().OnTapped();
            // This bot has no exception for the third hold, so the continued song can be finished.
            Run(new(Play), static () => Results is { } screen && screen.CanClose());
        }
        // The count is 1 in both cases, so a song that failed and was continued still counts as
        // one play.
        Assert.Equal((true, 1), (isPaused, owned.PlayedCount));
        // The results screen counts early and late hits together, so it doesn't mention them.
        Assert.DoesNotContain(Results!.GetAllInChildren<TamberText>(true), static text => text.Text.Contains("EARLY"));
    }

    [Fact]
    public void The_next_song_can_be_started_from_the_results_and_is_then_selected_on_the_home_screen()
    {
        PlayToResults();
        var firstStage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        var refused = Shuffle.NextBeatmap;
        Press("Other");
        // The new suggestion may take some frames to arrive. Reading it too early would return the
        // refused song.
        Run(null, () => Shuffle.NextBeatmap != refused, 1);
        var next = Shuffle.NextBeatmap!.template!;
        Press("Next");
        AwaitIntro();
        Assert.Equal(next, Play.Resolve<GameSetup>()!.BeatMap);
        Assert.Null(Results);
        Assert.False(firstStage);
        // The track is laid out for the window's current proportions. They must stay locked although the first play, which locked them, has
        // ended.
        var shape = platform.Size;
        // Doubling the width would change the proportions if they weren't locked. The size must
        // stay as it was.
        platform.Resize(shape.Width * 2, shape.Height);
        Assert.Equal(shape, platform.Size);
        ComeHome();
        Assert.Equal(next.Song, Home!.GetInChildren<SongInfoElement>()!.DrawnSong);
        Assert.Equal(next, Shuffle.CurrentBeatmap!.template);
        Assert.True(Home!.Object.Find("Play")!.Get<UIButton>()!.Interactable);
    }

    /// <summary>
    /// A tutorial about difficulties is shown before the first song with a higher difficulty, no matter where the player has chosen the
    /// song.
    /// </summary>
    [Fact]
    public void The_next_song_begins_after_a_tutorial_that_interrupts_its_start()
    {
        PlayToResults();
        var harder = Config.SongConfig.Beatmaps.First(static beatmap => beatmap.idLabel == "glass_tides-medium");
        // Replaces the first suggested song, which is the one that the Next button starts.
        Shuffle.NextBeatmaps[0] = Session.Resolve<UserBeatmaps>()!.Cmd_CreateBeatmapTO(harder, BeatmapRewardSource.Cheat);
        Press("Next");
        DifficultyScoringExplainedDialog? lesson = null;
        // The dialog is looked up in each frame until it can be closed. The song's intro is only
        // awaited after that, since the tutorial comes first.
        Run(null, () =>
        {
            lesson = Session.Resolve<GameCanvas>()!.Screens.OfType<DifficultyScoringExplainedDialog>().FirstOrDefault();
            return lesson && lesson.CanClose();
        }, 20);
        lesson!.Close();
        AwaitIntro();
        Assert.Equal(harder, Play.Resolve<GameSetup>()!.BeatMap);
    }

    [Fact]
    public void A_retry_shows_the_stage_again()
    {
        Open(Config.SongConfig.Beatmaps[0]);
        var stage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        // Hides the stage by hand, as leaving the results would, so that the retry has something
        // to undo.
        Play.Resolve<RhythmGameAsset>()!.IsStageVisible = false;
        Assert.Equal(0, stage.LayerMask);
        // The same camera is checked after the retry, so the retry has to show the existing stage
        // again.
        var retry = Routine.Start(Controller.Retry());
        Run(null, () => retry.IsDone, 20);
        Assert.NotEqual(0, stage.LayerMask);
    }

    /// <summary>
    /// Null until the screen can be closed, so this also tells when the screen is ready for a tap.
    /// </summary>
    static FriendBragResultsScreen? BragResults => Session.Resolve<GameCanvas>()!.Screens.OfType<FriendBragResultsScreen>()
        .FirstOrDefault(static screen => screen && screen.CanClose());

    [Fact]
    public void Players_can_retry_to_beat_a_friends_score_and_then_tell_the_friend()
    {
        ComeHome();
        var song = Session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        // No play can beat int.MaxValue, so the first attempt must fail and offer only a retry.
        // The score is later lowered to 1 on this same object, which any play with points reaches.
        FriendBragTO brag = new(Config.Root)
        {
            id = "a", braggerPlayerId = "rival-1", beatmap = song, scoreToBeat = new(Config.Root) { absoluteScore = int.MaxValue },
        };
        var setup = Session.Resolve<PlaySetups>()!.Create(song);
        setup.FriendBrag = brag;
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
        PlayOn();
        Assert.False(IsShown("Tell"));
        PressOnBrag("Retry");
        // The old screen must be gone before the next attempt. Otherwise PlayOn could take it for
        // the new result.
        Run(null, static () => BragResults == null, 10);

        brag.scoreToBeat.absoluteScore = 1;
        PlayOn();
        Assert.False(IsShown("Retry"));
        List<NudgeFriendEvent> told = [];
        // The listener is added before the button is pressed, so that it can't miss the event.
        Session.Resolve<Signal<NudgeFriendEvent>>()!.Add(told.Add);
        PressOnBrag("Tell");
        Run(null, static () => Emotes() is { } dialog && dialog.CanClose(), 10);
        Emotes()!.GetAllInChildren<EmojiElement>().First(static emote => emote.Object.Active).Get<UIButton>()!.OnTapped();
        Emotes()!.GetAllInChildren<UIButton>().First(static button => button.Name == "Send").OnTapped();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);
        Assert.Equal(("rival-1", song), (Assert.Single(told).Target.Clide, told[0].Beatmap));
        Assert.Contains("rival-1", Session.Resolve<UserBeatmaps>()!.GetOwnedBeatmap(song)!.BragState!.braggedToPlayers);

        static EmojiSelectorDialog? Emotes() => SceneObject.FindAll<EmojiSelectorDialog>().FirstOrDefault();

        // The bot plays until there are points, because a total of 0 wouldn't beat a score of 1.
        // The song is then cut short.
        void PlayOn()
        {
            AwaitIntro();
            Run(new(Play), static () => Scoring.TotalScore > 0, 60);
            Controller.GoStraightToResults();
            Run(null, static () => BragResults != null, 30);
        }

        static bool IsShown(string button) =>
            BragResults!.GetAllInChildren<UIButton>(true).First(found => found.Name == button).Object.Active;
        static void PressOnBrag(string button) =>
            BragResults!.GetAllInChildren<UIButton>().First(found => found.Name == button).OnTapped();
    }
}
