/*
 * Provokes errors around the start of a song and checks that the player gets a reason and a way
 * out. Most cases break a copy of one chart, send it, and wait first for the popup's text and then
 * for the menus to accept input again. The text arrives through a signal that the constructor
 * subscribes to, and is kept in a field that must be cleared before each case. Two further tests
 * disturb the music of an intact chart, by stopping it or by pausing just before it starts.
 */
using Kestrine.Game.Sound;
using static Kestrine.Game.Events.GameControllerState;

namespace Kestrine.Play.Tests;

/// <summary>Errors after which the player mustn't be stuck on a screen.</summary>
public sealed class UnplayableSongTests : PlayedGame
{
    static BeatmapTemplate Chart => Config.SongConfig.Beatmaps[0];

    const string NoMusic = "The music of this song can’t be played.";

    /// <summary>
    /// Holds the latest popup's text. Null means that none has arrived since the last reset.
    /// </summary>
    string? said;

    public UnplayableSongTests() =>
        Session.Resolve<Signal<ShowPopupWithButtonsEvent>>()!.Add(popup => said = popup.DescriptionLoc?.ToString());

    [Fact]
    public void The_player_returns_to_the_menu_with_an_explanation_if_a_song_cannot_be_played()
    {
        const string NoNotes = "This song has no notes yet.", Damaged = "The notes of this song are damaged.";
        AssertReturns(NoMusic, beatmap =>
            beatmap.Song = new SongTemplate { id = 12345, idLabel = "lost", BPM = 120, audioAsset = new VantorAsset { id = "lost/song" } });
        // A variant without notes and one whose notes can't be found by their id lead to the same
        // text.
        AssertReturns(NoNotes, beatmap => beatmap.BeatmapVariantReference = new BeatmapVariant());
        AssertReturns(NoNotes, beatmap => beatmap.BeatmapVariantReference =
            new BeatmapVariant { InteractionsReference_id = 98765, InteractionsAsset = new VantorAsset { id = "lost/chart" } });
        AssertReturns(Damaged, beatmap => beatmap.Song = null);
        // In turn: a beat that is no number, is negative or is far too late, lanes 0 and 4 where
        // only 1 to 3 exist, a hold that runs backwards, a hold without points, and a tap without
        // data. A good tap at beat 8 comes first, so one bad note is enough to reject the chart.
        foreach (var note in (InteractionData[])
            [Tap(float.NaN, 1), Tap(-5, 1), Tap(1e9f, 1), Tap(9, 0), Tap(9, 4), Hold(12, 9), Hold(),
                new() { InteractionType = InteractionType.Tap }])
            AssertReturns(Damaged, beatmap => beatmap.BeatmapVariantReference = new BeatmapVariant
            {
                MaxNumLanes = 3, InteractionsReference = new BeatmapInteractionsTemplate { id = 4711, InteractionData = [Tap(8, 1), note] },
            });
    }

    static InteractionData Tap(float beat, int lane) => new()
    {
        InteractionType = InteractionType.Tap, Track = lane, TapInteractionData = new()
        {
            InteractionPoint = new() { BeatOffset = beat, Lane = lane },
        },
    };

    static InteractionData Hold(params float[] beats) => new()
    {
        InteractionType = InteractionType.Drag,
        DragInteractionData = new() { InteractionPoints = [.. beats.Select(beat => new InteractionPoint { BeatOffset = beat, Lane = 1 })] },
    };

    void AssertReturns(string reason, Action<BeatmapTemplate> breakIt)
    {
        // A deep copy keeps the shared configuration intact and lets each case start from a whole
        // chart.
        var broken = (BeatmapTemplate)Chart.DeepCopy();
        breakIt(broken);
        // Without this reset, the text of the previous case would end the wait below at once.
        said = null;
        Send(broken);
        Run(null, () => said != null, 30);
        Assert.Equal(reason, said);
        var game = Session.Resolve<AppStateMonitor>()!;
        // Being back in the menus isn't enough: a lock that is still held would keep the player
        // from using them.
        Run(null, () => game.appState == AppStateType.Frontend && Session.Resolve<InteractionLocker>()!.Debug_GetLockIds.Count == 0, 30);
    }

    [Fact]
    public void The_player_is_told_why_and_returns_to_the_menus_if_the_music_never_begins()
    {
        Open(Chart);
        Session.Resolve<MusicPlayer>()!.StopMusicSystem();
        Run(new Bot(Play), () => Flow.HasQuit, 40);
        Assert.Equal(NoMusic, said);
    }

    [Fact]
    public void A_song_that_was_paused_while_its_music_began_stays_paused()
    {
        Open(Chart);
        // Pausing inside the listener hits the very moment at which the song is about to start,
        // which waiting from outside could miss by a frame.
        Session.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(changed =>
        {
            if (changed.NewState == WaitingForStart) Controller.HandlePause();
        });
        Bot bot = new(Play);
        Run(bot, () => Controller.CurrentState == Paused, 20);
        // These frames give the beginning music time to set the song going, which must not undo
        // the pause.
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Equal(Paused, Controller.CurrentState);
        Controller.OnResumeButtonPressed();
        Run(bot, () => Controller.CurrentState == Playing, 10);
    }
}
