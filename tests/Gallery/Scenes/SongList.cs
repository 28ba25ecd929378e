/*
 * Starts the game in beatmapping mode with four songs unlocked, and lets the list of songs open.
 * Build prepares the player's data, dispatches the event for the main menu, and waits for the
 * active list screen, which it keeps in a field. Update then acts on that screen once per whole
 * second.
 */
using Kestrine.Game.Start;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.SongList;

namespace Gallery.Scenes;

/// <summary>
/// The developers' list of all songs, with medals for some of them. The preview of one song plays. Then two searches follow, and the second
/// one finds nothing.
/// </summary>
public sealed class SongList : GalleryScene
{
    BeatmapSongListScreen list = null!;
    int step;

    public override float Duration => 4;

    public override void Build()
    {
        DeveloperRun.Begin(typeof(SongListFeature).Assembly);
        AppConfig.AppStartup = AppConfig.AppStartupType.Beatmapping;
        var session = GameStart.Begin();
        var userBeatmaps = session.Resolve<UserBeatmaps>()!;
        var grades = Config.GameConfig.Grades;
        foreach (var (chart, grade) in new[] { (1, 1), (2, 4), (4, 6), (5, 0) })
        {
            userBeatmaps.SubCmd_UnlockSong(Config.SongConfig.Beatmaps[chart], BeatmapRewardSource.VinylRecordBox, null, null);
            // The grade is an index, capped at the last existing one: with five grades, 6 would
            // become 4. This must follow the unlocking, since it relies on finding an owned
            // beatmap.
            userBeatmaps.GetOwnedBeatmap(Config.SongConfig.Beatmaps[chart])!.HighestGrade = grades[Math.Min(grade, grades.Length - 1)];
        }
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var canvas = AppContext.Instance.Container.Resolve<GameCanvas>()!;
        Await(() => (list = canvas.BottomLayer.Object.GetInChildren<BeatmapSongListScreen>()!) is { State: ScreenState.Active });
    }

    public override void Update(float time)
    {
        // Frames within the same second return here, so each action runs once. Second 0 has none,
        // because the step starts at 0.
        if ((int)time == step) return;
        step = (int)time;
        var rows = list.GetAllInChildren<BeatmapSongListScreenSongElement>();
        if (step == 1) rows[2].Object.Find("Face/Cover")!.Get<UIButton>()!.OnTapped();
        if (step == 2) list.Object.Find("Search")!.Get<InputField>()!.Text = "tide";
        if (step == 3) list.Object.Find("Search")!.Get<InputField>()!.Text = "polka";
    }
}
