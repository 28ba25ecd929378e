using Kestrine.Screens.SongList;

namespace Gallery.Scenes;

/// <summary>All songs; one is listened to, then the list is searched.</summary>
public sealed class SongList : GalleryScene
{
    BeatmapSongListScreen list = null!;
    int step;

    public override float Duration => 3;

    public override void Build()
    {
        PlayInterface play = new();
        list = play.Add<BeatmapSongListScreen>("screens/debug_song_list_screen");
        list.OnLoaded();
        list.Setup(play.Songs.Beatmaps, _ => { });
        list.Enter();
    }

    public override void Update(float time)
    {
        if ((int)time == step) return;
        step = (int)time;
        var rows = list.GetAllInChildren<BeatmapSongListScreenSongElement>();
        if (step == 1) rows[2].Object.Find("Face/Cover")!.Get<UIButton>()!.OnTapped();
        if (step == 2) list.Object.Find("Search")!.Get<InputField>()!.Text = "tide";
    }
}
