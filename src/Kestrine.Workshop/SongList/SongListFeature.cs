using System.Collections;
using Kestrine.Workshop.ChartLink;
using Kestrine.Workshop.SongList;
using Quillon.UI.Console;

[assembly: Feature<SongListFeature>]

namespace Kestrine.Workshop.SongList;

/// <summary>Adds a screen that lists all songs, for chart authors and for making videos.</summary>
public sealed class SongListFeature : Feature
{
    /// <summary>Whether a tap selects a song for a video, instead of playing it.</summary>
    public static bool IsForFilms { get; set; }

    public override void BindSession(DiVantorContainer container) => ZephConsole.AddMenu("Song pictures", SongColourImageSaver.Begin);

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<FindBeatmapFromTrackName>().Lazy();
        container.Bind<BeatmapSongListSearch>().Lazy();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<BeatmapSongListScreen>(templates.DebugSongListScreen, ScreenLayer.Bottom, 1, ScreenCreationType.CreateOnDemand);
        screens.AddDialog<MarketingLanguageSelectDialog>(templates.MarketingLanguageSelectDialog);
    }

    /// <summary>Opens the song list if the game was started for charts or videos. Null otherwise, so that the home screen opens.</summary>
    public override IEnumerator? OpenInsteadOfHome(DiContainer frontend)
    {
        if (!AppProfile.ShowsDebugSongList) return null;
        var type = IsForFilms ? BeatmapSongListType.MarketingAutoRun : BeatmapSongListType.Beatmap;
        return Open(frontend.Resolve<ScreenManager>()!, type);
    }

    static IEnumerator Open(ScreenManager screenManager, BeatmapSongListType type)
    {
        BeatmapSongListScreen? songs = null;
        yield return screenManager.GetScreen<BeatmapSongListScreen>(screen => songs = screen);
        if (!songs) yield break;
        songs.Setup(type);
        songs.Enter();
    }
}
