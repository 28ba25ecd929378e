namespace Kestrine.Screens.Rewards;

/// <summary>What rewards are called, and what they are good for.</summary>
public sealed class RewardElementTexts
{
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewardsSystem = null!;

    public TamberLangTranslator? GetShortTranslator(BaseRewardTemplate? rewardTemplate) => rewardTemplate switch
    {
        GachaBoxRewardTemplate { GachaBox.nameLoc: { } name } => TamberLang.GetTranslator(name),
        CurrencyRewardTemplate { Currency.NameLoc: { } name } => TamberLang.GetTranslator(name),
        VenueRewardTemplate { Venue.nameLoc: { } name } => TamberLang.GetTranslator(name),
        CardRewardTemplate { card: { } card } when casesSystem.GetCaseForCard(card)?.displayNameLoc is { } name =>
            TamberLang.GetTranslator(name),
        BeatmapRewardTemplate { Beatmap.Song.SongTitleLoc: { } title } => TamberLang.GetTranslator(title),
        SeasonSongRewardTemplate or FeaturedSongRewardTemplate => TamberLang.GetTranslator("reward-song"),
        CallingCardRewardTemplate => TamberLang.GetTranslator("new-banner"),
        EmojiRewardTemplate => TamberLang.GetTranslator("new-emote"),
        TrackSkinRewardTemplate => TamberLang.GetTranslator("new-skin"),
        ProfileIconRewardTemplate => TamberLang.GetTranslator("new-profile-icon"),
        CosmeticGachaBoxRewardTemplate box => TamberLang.GetTranslator(cosmeticRewardsSystem.GetCosmeticBoxType(box) switch
        {
            CosmeticBoxType.Banner => "new-banner",
            CosmeticBoxType.Emote => "new-emote",
            CosmeticBoxType.TrackSkin => "new-skin",
            CosmeticBoxType.Avatar => "new-profile-icon",
            _ => "new-cosmetic",
        }),
        HardGatePassRewardTemplate => TamberLang.GetTranslator("hard-gate-pass"),
        _ => GetLongTranslator(rewardTemplate),
    };

    /// <summary>None where there is nothing to add to the name.</summary>
    public TamberLangTranslator? GetLongTranslator(BaseRewardTemplate? rewardTemplate) => rewardTemplate switch
    {
        GachaBoxRewardTemplate { GachaBox: { } box } when (box.descLoc ?? box.nameLoc) is { } text => TamberLang.GetTranslator(text),
        CurrencyRewardTemplate { Currency: { } currency } => Describe(currency),
        CardRewardTemplate { card.currency: { } currency } => Describe(currency),
        CardRewardTemplate => TamberLang.GetTranslator("box-cards-text"),
        HardGatePassRewardTemplate pass => TamberLang.GetTranslator("season-pass-reward-hardgatepass").Bind("duration", pass.duration),
        BeatmapRewardTemplate { Beatmap.Song: { } song } =>
            TamberLang.GetTranslator("season-pass-reward-beatmap").Bind("title", song.SongTitleLoc).Bind("artist", song.SongArtistLoc),
        CallingCardRewardTemplate => TamberLang.GetTranslator("season-pass-reward-callingcard"),
        EmojiRewardTemplate => TamberLang.GetTranslator("season-pass-reward-emoji"),
        ProfileIconRewardTemplate => TamberLang.GetTranslator("new-profile-icon-reward-long"),
        CosmeticGachaBoxRewardTemplate => TamberLang.GetTranslator("new-cosmetic-reward-long"),
        _ => null,
    };

    static TamberLangTranslator? Describe(CurrencyDefinition currency) =>
        (currency.DescLoc ?? currency.NameLoc) is { } text ? TamberLang.GetTranslator(text) : null;
}
