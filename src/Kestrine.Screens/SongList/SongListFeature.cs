/*
 * Binds what the song list looks songs up with, and registers its screen on the bottom layer,
 * built on demand from the template for the debug song list.
 */
using Kestrine.Screens.SongList;

[assembly: Feature<SongListFeature>]

namespace Kestrine.Screens.SongList;

/// <summary>All songs on one page.</summary>
public sealed class SongListFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<FindBeatmapFromTrackName>().Lazy();
        container.Bind<BeatmapSongListSearch>().Lazy();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.Add<BeatmapSongListScreen>(templates.DebugSongListScreen, ScreenLayer.Bottom, 1, ScreenCreationType.CreateOnDemand);
}
