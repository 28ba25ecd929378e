using static Kestrine.Game.Events.GameControllerState;

namespace Kestrine.Play.Tests;

/// <summary>The changes that a play makes to the rest of the game, and the changes that are possible while a play is open.</summary>
public sealed class SetupTests : PlayedGame
{
    [Fact]
    public void An_open_play_can_change_to_another_beatmap()
    {
        BeatmapTemplate first = Config.SongConfig.Beatmaps[0],
            second = Config.SongConfig.Beatmaps.First(beatmap => beatmap.Song != first.Song);
        Open(first);
        Run(new Bot(Play), () => Controller.SongTime > 5);
        var spline = Play.Resolve<TrackSplineData>()!.Spline;
        var isChanged = false;
        Play.Resolve<Signal<RhythmGameDataChange_Event>>()!.Add(_ => isChanged = true);

        Play.Resolve<Signal<ChangeBeatmap_Event>>()!.Dispatch(new(second));
        Run(null, () => isChanged, 30);
        var player = Session.Resolve<BeatmapPlayer>()!;
        Assert.Equal((second.id, 0, false), (Session.Resolve<BeatmapInstance>()!.Id, player.SongTime, player.Playing));
        Assert.Same(spline, Play.Resolve<TrackSplineData>()!.Spline);
        Play.Resolve<PlayReset>()!.RebuildInteractions();
        Assert.Equal(second.GetInteractionData().Length, Play.Resolve<GameInteractionController>()!.InteractionCount);
    }

    /// <summary>An event's icon is loaded together with the play, while the HUD is still hidden.</summary>
    [Fact]
    public void The_points_of_an_event_are_shown_with_the_same_icon_as_its_tiles()
    {
        LiveOpsTotaliserEventTemplate tour = new(Config.Root) { tileIcon = new() { id = "icons/gem" } };
        Open(Config.SongConfig.Beatmaps[0], liveOpsEvent: tour);
        Run(new Bot(Play), () => Controller.CurrentState == Playing, 20);
        var sign = Play.Resolve<RhythmGameHUD>()!.Object.Find("Visuals/Event/Total/Icon")!.Get<Vantor.UI.Image>()!;
        Assert.Same(Play.Resolve<TileIconFactory>()!.GetTileIconSprite(), sign.Sprite);
    }

    [Fact]
    public void The_interface_uses_screen_space_rendering_while_the_song_plays()
    {
        var canvas = Session.Resolve<GameCanvas>()!;
        canvas.ScreenSpaceRenderMode = false;
        Config.GameConfig.Gameplay.useScreenSpaceUI = true;
        Open(Config.SongConfig.Beatmaps[0]);
        Bot bot = new(Play);
        Run(bot, () => Controller.CurrentState == Playing, 20);
        Assert.False(canvas.ScreenSpaceRenderMode);
        Run(bot, () => Controller.SongTime > 1);
        Assert.True(canvas.ScreenSpaceRenderMode);
        Run(bot, () => Flow.Result != null);
        Assert.False(canvas.ScreenSpaceRenderMode);
    }

    [Fact]
    public void A_pause_writes_all_touches_to_a_file_if_verbose_input_logging_is_on()
    {
        Settings.Developer.DebugSettings_VerboseInputLogging.Value = Settings.Developer.DebugSettings_VerboseInputGameLogging.Value = true;
        Open(Config.SongConfig.Beatmaps[0]);
        Run(new Bot(Play), () => Controller.SongTime > 8);
        Controller.HandlePause();
        var said = File.ReadAllText(Assert.Single(Directory.GetFiles(BugReport.Folder, "InputLogs.txt", SearchOption.AllDirectories)));
        Assert.StartsWith("GotoRhythmGame Beatmap:" + Config.SongConfig.Beatmaps[0].idLabel, said);
        Assert.Matches(
            @"IMP TouchStarted finger:(\d+) .*\n(.*\n)*Touch with Finger:\1 on lane:(\d) taken by interaction:0 with Type:Tap .* \[\3\]\n",
            said);
    }
}
