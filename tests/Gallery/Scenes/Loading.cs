using Kestrine.Game.UI.Loading;

namespace Gallery.Scenes;

/// <summary>What covers the switch into a song.</summary>
public sealed class Loading : GalleryScene
{
    LoadingScreen _screen = null!;

    public override void Build()
    {
        _screen = GameInterface.Start().Add("loading/default").Get<LoadingScreen>()!;
        Routine.Start(_screen.EnterCoroutine());
    }

    public override void Update(float time) => _screen.SetProgress(Math.Min(time / 2, 1));
}

/// <summary>The same for a song: its cover turns on a record, in its colours.</summary>
public sealed class LoadingSong : GalleryScene
{
    public override void Build()
    {
        Kestrine.Screens.Shell.GameStart.Begin();
        var loading = AppContext.Instance.Container.Resolve<LoadingScreenController>()!;
        loading.Show(LoadingScreenType.RhythmGame, data: LoadingScreenDataProvider.CreateForBeatmap(Config.SongConfig.Beatmaps.First(beatmap => beatmap.Song?.idLabel == "tambora_sun")));
    }
}
