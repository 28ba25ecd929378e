namespace Kestrine.Screens.Payments;

/// <summary>Returns the texts of configured offers, and fills in their placeholders with what the offer contains.</summary>
public sealed class ShopItemLocHelper
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    public TamberLangTranslator? GetTitleLoc(LegacyShopItem? item) => DoReplacements(item?.GetTemplate()?.TitleLoc, item);

    public TamberLangTranslator? GetSubtitleLoc(LegacyShopItem? item)
    {
        var text = DoReplacements(item?.GetTemplate()?.SubtitleLoc, item);
        return text != null && item?.GetFirstRewardOfType<HardGatePassRewardTemplate>() is { } pass
            ? text.Bind("time", pass.duration) : text;
    }

    public TamberLangTranslator? GetFooterLoc(LegacyShopItem? item) => DoReplacements(item?.GetTemplate()?.BundleFooterLoc, item);

    /// <summary>Returns the text that says how many songs are in the offer's box. Null for an offer without a box.</summary>
    public TamberLangTranslator? GetSongPoolLoc(LegacyShopItem? item)
    {
        if (item?.GetFirstGachaBoxReward()?.GachaBox is not { } box) return null;
        var text = TamberLang.GetTranslator("shopitem-gachabox-totalsongcountpool");
        BindSongs(text, box);
        return text;
    }

    public TamberLangTranslator? DoReplacements(Translation? entry, LegacyShopItem? item)
    {
        if (entry is null || item is null) return null;
        var text = TamberLang.GetTranslator(entry);
        if (item.GetFirstBeatmapSelection()?.beatmaps.FirstOrDefault() is { } beatmap)
            text.Bind("beatmap", beatmap.Song?.SongTitleLoc).Bind("artist", beatmap.Song?.SongArtistLoc)
                .Bind("genre", item.GetSongTag().GetGenreTemplate(gameConfig)?.displayStringLoc);
        if (item.GetFirstCurrencyReward() is { } currency)
            text.Bind("currencyAmount", currency.Amount).Bind("currencyType", currency.Currency?.NameLoc);
        if (item.GetFirstGachaBoxReward()?.GachaBox is { } box) BindSongs(text, box);
        return text;
    }

    void BindSongs(TamberLangTranslator text, GachaBoxTO box)
    {
        var count = CountSongs(box);
        text.Bind("selectionCount", count)
            .Bind("songText", Lang.Tran(count < 2 ? "gacha-box-content-info-cards-songLoc" : "gacha-box-content-info-cards-songsLoc"))
            .Bind("amount", box.beatmapSelection?.beatmapPool.Count(beatmap => !userBeatmaps.IsOwned(beatmap)) ?? 0);
    }

    /// <summary>Returns the number of songs that a box gives, even if they are chosen only when it is opened.</summary>
    public static int CountSongs(GachaBoxTO? box) => box switch
    {
        { beatmapSelection.beatmaps.Count: > 0 and var drawn } => drawn,
        { box: { PopulationSetting: GachaBoxPopulationSettingType.WhenOpened, BeatmapPicker.PullCount: var promised } } => promised,
        _ => 0,
    };
}
