using System.Collections;
using Kestrine.Workshop.ChartLink;
using Kestrine.Workshop.SongList;
using Quillon.UI.Console;

[assembly: Feature<SongListFeature>]

namespace Kestrine.Workshop.SongList;

/// <summary>All songs on one page.</summary>
public sealed class SongListFeature : Feature
{
    /// <summary>A tap then adds a song to those that are filmed, and doesn't play it.</summary>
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

    /// <summary>Those who make charts or film songs choose from all of them; everybody else comes home.</summary>
    public override IEnumerator? OpenInsteadOfHome(DiContainer frontend) => !AppProfile.ShowsDebugSongList ? null : Open(
        frontend.Resolve<ScreenManager>()!,
        IsForFilms ? BeatmapSongListType.MarketingAutoRun : BeatmapSongListType.Beatmap);

    static IEnumerator Open(ScreenManager screenManager, BeatmapSongListType type)
    {
        BeatmapSongListScreen? songs = null;
        yield return screenManager.GetScreen<BeatmapSongListScreen>(screen => songs = screen);
        if (!songs) yield break;
        songs.Setup(type);
        songs.Enter();
    }
}
