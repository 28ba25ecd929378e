/*
 * Turns a reward template into a translated label or a longer explanation. GetShortTranslator
 * picks the label, and hands a reward that none of its own cases match to GetLongTranslator, which
 * returns null if it has no text either. Cases are tried from top to bottom, so a narrow pattern
 * has to stay above the general one for its type: a card whose case has a name gets that name, and
 * the next line gives other cards "new-cards". Texts of boxes go through Translate, which fills in
 * a genre.
 */
using Kestrine.Game.UI.Looks;

namespace Kestrine.Screens.Rewards;

/// <summary>Returns the names of rewards, and texts that say what they are for.</summary>
public sealed class RewardElementTexts
{
    const string WildCard = "seasonpass-card-wildcard-genre-tooltip";

    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewardsSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    /// <param name="count">The number that is shown next to the name. If null, the reward's own amount is used.</param>
    public TamberLangTranslator? GetShortTranslator(BaseRewardTemplate? rewardTemplate, int? count = null) => rewardTemplate switch
    {
        GachaBoxRewardTemplate { GachaBox: { nameLoc: { } name } box } => Translate(name, box),
        CurrencyRewardTemplate { Currency.NameLoc: { } name } money => TamberLang.GetTranslator(GetNameId(name, count ?? money.Amount)),
        VenueRewardTemplate { Venue.nameLoc: { } name } => TamberLang.GetTranslator(name),
        CardRewardTemplate { card: { } card } when casesSystem.GetCaseForCard(card)?.displayNameLoc is { } name =>
            TamberLang.GetTranslator(name),
        CardRewardTemplate => TamberLang.GetTranslator("new-cards"),
        BeatmapRewardTemplate { Beatmap.Song.SongTitleLoc: { } title } => TamberLang.GetTranslator(title),
        SeasonSongRewardTemplate or FeaturedSongRewardTemplate or BeatmapRewardTemplate => TamberLang.GetTranslator("reward-song"),
        CallingCardRewardTemplate => TamberLang.GetTranslator("new-banner"),
        EmojiRewardTemplate => TamberLang.GetTranslator("new-emote"),
        TrackSkinRewardTemplate => TamberLang.GetTranslator("new-skin"),
        ProfileIconRewardTemplate => TamberLang.GetTranslator("new-profile-icon"),
        CosmeticGachaBoxRewardTemplate box => TamberLang.GetTranslator(cosmeticRewardsSystem.GetCosmeticBoxType(box) switch
        {
            CosmeticBoxType.Banner => "new-cosmetic-banner",
            CosmeticBoxType.Emote => "new-cosmetic-emote",
            CosmeticBoxType.TrackSkin => "new-cosmetic-skin",
            CosmeticBoxType.Avatar => "new-cosmetic-avatar",
            _ => "new-cosmetic",
        }),
        HardGatePassRewardTemplate => TamberLang.GetTranslator("hard-gate-pass"),
        _ => GetLongTranslator(rewardTemplate),
    };

    /// <summary>Returns a text that says what a reward is for. Null if there is nothing to add to its name.</summary>
    public TamberLangTranslator? GetLongTranslator(BaseRewardTemplate? rewardTemplate) => rewardTemplate switch
    {
        GachaBoxRewardTemplate { GachaBox: { } box } when (box.descLoc ?? box.nameLoc) is { } text => Translate(text, box),
        CurrencyRewardTemplate { Currency: { } currency } => Describe(currency),
        CardRewardTemplate { card.currency: { } currency } => Describe(currency),
        CardRewardTemplate { card: { } card } => Describe(card),
        HardGatePassRewardTemplate pass => IfTranslated("season-pass-reward-hardgatepass")?.Bind("duration", pass.duration),
        BeatmapRewardTemplate { Beatmap.Song: { } song } =>
            IfTranslated("season-pass-reward-beatmap")?.Bind("title", song.SongTitleLoc).Bind("artist", song.SongArtistLoc),
        SeasonSongRewardTemplate => TamberLang.GetTranslator("season-pass-reward-song"),
        CallingCardRewardTemplate => IfTranslated("season-pass-reward-callingcard"),
        EmojiRewardTemplate => IfTranslated("season-pass-reward-emoji"),
        ProfileIconRewardTemplate => IfTranslated("new-profile-icon-reward-long"),
        CosmeticGachaBoxRewardTemplate box => IfTranslated(cosmeticRewardsSystem.GetCosmeticBoxType(box) switch
        {
            CosmeticBoxType.Banner => "new-cosmetic-banner-reward-long",
            CosmeticBoxType.Emote => "new-cosmetic-emote-reward-long",
            CosmeticBoxType.TrackSkin => "new-cosmetic-skin-reward-long",
            CosmeticBoxType.Avatar => "new-cosmetic-avatar-reward-long",
            _ => "new-cosmetic-reward-long",
        }),
        _ => null,
    };

    /// <summary>Returns the id of the currency's name, in the singular or the plural: "1 Ticket", "2 Tickets".</summary>
    public static string GetNameId(Translation currencyName, int amount) =>
        amount == 1 && Lang.HasTran(currencyName.id + "-one") ? currencyName.id + "-one" : currencyName.id;

    /// <summary>
    /// Gives null for an id without a text, so that the ?.Bind calls in GetLongTranslator are
    /// skipped and its caller gets null.
    /// </summary>
    static TamberLangTranslator? IfTranslated(string textId) => Lang.HasTran(textId) ? TamberLang.GetTranslator(textId) : null;

    /// <summary>
    /// Translates a box's name or description. The text may have a placeholder for the kind of songs or cards that the box gives.
    /// </summary>
    TamberLangTranslator Translate(Translation text, GachaBoxTemplate box)
    {
        var translator = TamberLang.GetTranslator(text);
        // If the box drops cards, only its first fixed card decides the genre. Otherwise it is the
        // genre of the box's songs, or else the difficulty that its picker asks for.
        var genre = box.DropCards is null ? box.GetSongGenreTag(gameConfig)?.displayStringLoc ?? GetName(box.BeatmapPicker?.Difficulty)
            : GetName(box.DropCards.fixedCards.FirstOrDefault()?.card);
        // Without a genre nothing is bound, so only a text without this placeholder is complete
        // for such a box.
        return genre == null ? translator : translator.Bind("genre", genre);
    }

    /// <summary>
    /// The choices are tested before the name, since GetName can also return a genre or a
    /// difficulty for a card with choices. A card with two choices and a genre thus gets the
    /// wildcard text.
    /// </summary>
    TamberLangTranslator Describe(CardTemplate card) =>
        card.CaseChoices is { Length: > 0 } ? TamberLang.GetTranslator(WildCard)
            : GetName(card) is { } name ? TamberLang.GetTranslator("gacha-box-card-genre-desc").Bind("genre", name)
            : TamberLang.GetTranslator("box-cards-text");

    /// <summary>
    /// The first name found wins: the genre of the song tag, the difficulty, the wildcard text if
    /// there are choices, and last the name of the card's case. If all are missing, the result is
    /// null, and Describe uses a general text.
    /// </summary>
    Translation? GetName(CardTemplate? card) =>
        card?.songTag?.GetGenreTemplate(gameConfig)?.displayStringLoc ?? GetName(card?.difficulty)
            ?? (card?.CaseChoices is { Length: > 0 }
                ? Config.LangConfig.GetTranslationById(WildCard) : casesSystem.GetCaseForCard(card)?.displayNameLoc);

    /// <summary>
    /// Null both for no difficulty and for one that the configuration doesn't list, so the other
    /// GetName can go on to the choices and the case.
    /// </summary>
    Translation? GetName(SongDifficulty? difficulty) =>
        difficulty == null ? null : Array.Find(gameConfig.SongDifficulty, settings => settings.difficultyTag == difficulty)?.nameLoc;

    /// <summary>
    /// Falls back to the name's plain id, without the singular form of GetNameId.
    /// GetShortTranslator gets here only if the currency has no name, so it then returns the
    /// description or null.
    /// </summary>
    static TamberLangTranslator? Describe(CurrencyDefinition currency) =>
        (currency.DescLoc ?? currency.NameLoc) is { } text ? TamberLang.GetTranslator(text) : null;
}
