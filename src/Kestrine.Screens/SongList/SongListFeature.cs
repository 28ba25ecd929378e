using Kestrine.Screens.Play;
using Kestrine.Screens.SongList;

[assembly: Feature<SongListFeature>]

namespace Kestrine.Screens.SongList;

/// <summary>All songs on one page, and what this device knows of their plays.</summary>
public sealed class SongListFeature : Feature
{
    public override void BindSession(DiVantorContainer container) => container.Bind<SongListResults>().Lazy();

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<FindBeatmapFromTrackName>().Lazy();
        container.Bind<BeatmapSongListSearch>().Lazy();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.Add<BeatmapSongListScreen>(templates.DebugSongListScreen, ScreenLayer.Bottom, 1);
}
