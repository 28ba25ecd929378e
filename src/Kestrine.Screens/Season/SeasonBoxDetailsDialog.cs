using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Season;

/// <summary>
/// Lists the songs that belong to the season, both those that the player has and those that they can still win. Tapping a song lets the
/// player listen to it.
/// </summary>
public sealed class SeasonBoxDetailsDialog : UIDialog
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    [Authored] TamberText? collectedCountTxt = null;
    /// <summary>Says how many of the songs come with the season's pass. Hidden if there are none.</summary>
    [Authored] TamberText? songsFromPass = null;
    [Authored] ShopSongListElement? songs = null;
    [Authored] SeasonElement? seasonElement = null;
    /// <summary>Has the states "hasAvailableSongs" and "hasCollectedSongs".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen() => AddExits(closeButtons);

    protected override System.Collections.IEnumerator TransitionIn()
    {
        var all = userSeasons.ActiveSeason?.beatmaps ?? [];
        var collected = all.Count(userBeatmaps.IsOwned);
        UIUtils.TrySetLoc(collectedCountTxt, TamberLang.GetTranslator("season-box-collected-counts").Bind("collected", collected)
            .Bind("available", all.Length - collected).Bind("total", all.Length));

        if (songsFromPass)
        {
            var fromPass = userSeasons.CountSongsFromPass();
            songsFromPass.Object.Active = fromPass > 0;
            songsFromPass.SetLoc(TamberLang.GetTranslator("season-songs-from-pass").Bind("passSongs", fromPass));
        }

        if (seasonElement) seasonElement.TryRefresh();
        if (state)
        {
            state["hasAvailableSongs"] = collected < all.Length;
            state["hasCollectedSongs"] = collected > 0;
        }
        if (songs) songs.Setup(all);
        return base.TransitionIn();
    }
}
