using Kestrine.Game.Start;
using Kestrine.Screens.Play;
using Kestrine.Screens.SongList;

namespace Gallery.Scenes;

/// <summary>All songs, with what was reached in some; one is listened to, then the list is searched, in the end in vain.</summary>
public sealed class SongList : GalleryScene
{
    BeatmapSongListScreen list = null!;
    int step;

    public override float Duration => 4;

    public override void Build()
    {
        PlayInterface play = new(install: container =>
        {
            container.Bind<KestrinePooling>();
            container.Bind<BeatmapDataAssetsLoader>().Lazy();
            container.Bind<Signal<GotoRhythmGame_Event>>();
            container.Bind<Signal<RestartEvent>>();
            container.Bind<Signal<ShowPopupWithButtonsEvent>>();
            container.Bind<SongListResults>().Lazy();
            container.Bind<FindBeatmapFromTrackName>().Lazy();
            container.Bind<BeatmapSongListSearch>().Lazy();
        });
        var results = play.Get<SongListResults>();
        foreach (var (chart, score) in new[] { (1, 0.3f), (2, 0.87f), (4, 1f), (5, 0.1f) })
            results.Record(play.Result(play.Songs.Beatmaps[chart], score));
        list = play.Add<BeatmapSongListScreen>("screens/song_list/debug_song_list_screen");
        list.OnLoaded();
        list.Setup();
        list.Enter();
    }

    public override void Update(float time)
    {
        if ((int)time == step) return;
        step = (int)time;
        var rows = list.GetAllInChildren<BeatmapSongListScreenSongElement>();
        if (step == 1) rows[2].Object.Find("Face/Cover")!.Get<UIButton>()!.OnTapped();
        if (step == 2) list.Object.Find("Search")!.Get<InputField>()!.Text = "tide";
        if (step == 3) list.Object.Find("Search")!.Get<InputField>()!.Text = "polka";
    }
}
