using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Season;

/// <summary>The season's picture, its name, and how long it still runs.</summary>
public sealed class SeasonElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;

    [Authored] TamberFlowImage? streamablePanelMotifImage = null;
    [Authored] TamberText? seasonNameTxt = null;
    [Authored] TimeLeftElement? timeLeft = null;
    /// <summary>The songs that come with it.</summary>
    [Authored] SongCarouselView? songCarousel = null;
    [Authored] TamberText? songsCollected = null;

    LiveOpsSeasonTemplate? shown;

    public void Refresh()
    {
        var season = userSeasons.ActiveSeason;
        UIUtils.TrySetLoc(seasonNameTxt, season?.nameLoc);
        if (streamablePanelMotifImage && season?.panelMotifImage is { } picture)
            streamablePanelMotifImage.LoadImage(new() { id = picture.id, name = picture.id });
        ShowSongs(season);
        if (timeLeft) timeLeft.Show(season?.endTime, "shop-ends-in", seasonSettings.nearEndTimerWarning);
    }

    void ShowSongs(LiveOpsSeasonTemplate? season)
    {
        if (!songCarousel || season == null) return;
        songCarousel.Object.Active = season.beatmaps.Length > 0;
        if (songsCollected)
            songsCollected.SetLoc(TamberLang.GetTranslator("season-songs-collected")
                .Bind("collected", season.beatmaps.Count(userBeatmaps.IsOwned)).Bind("total", season.beatmaps.Length));
        // The same season keeps the carousel's place.
        if (season != shown && season.beatmaps.Length > 0) songCarousel.Setup(season.beatmaps);
        shown = season;
    }

    /// <summary>While something else is to be heard.</summary>
    public void PauseCarouselBehaviour(bool pause)
    {
        if (songCarousel) songCarousel.PauseBehaviour(pause);
    }
}
