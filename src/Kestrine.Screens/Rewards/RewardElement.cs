using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Boxes;

namespace Kestrine.Screens.Rewards;

/// <summary>Draws any reward: a picture, a crate, a card or a cover, and how much there is of it. Every part can be left out.</summary>
public sealed partial class RewardElement : UIElement
{
    [Inject] readonly RewardElementTexts rewardElementTexts = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    [Authored] DynamicContextImage? dynamicImage = null;
    [Authored] GachaBox2DElement? gachaBox = null;
    [Authored] CardsFanElement? cardsFan = null;
    [Authored] SongInfoElement? songInfoElement = null;
    /// <summary>It moves; without one, a still picture takes its place.</summary>
    [Authored] EmojiElement? emojiElement = null;
    /// <summary>For banners that count a season's levels.</summary>
    [Authored] CallingCardElement? callingCardElement = null;
    [Authored] TamberText? nameText = null;
    [Authored] TamberText? amountText = null;
    /// <summary>A banner is three times as wide as high. Where there is room beside the picture, it takes that.</summary>
    [Authored] float bannerScale = 1;

    public void Clear() => Setup((RewardTemplateWrapper?)null);
    public void Setup(BaseRewardTemplate? reward) => Setup(RewardTemplateWrapper.Create(reward));

    public void Setup(RewardTemplateWrapper? rewardWrapper)
    {
        var reward = rewardWrapper?.FirstReward;
        var count = rewardWrapper?.Count ?? 0;
        var cards = reward is GachaBoxRewardTemplate fixedBox
            ? fixedBox.TryExtractFixedCards()?.card : (reward as CardRewardTemplate)?.card;
        var box = cards == null ? (reward as GachaBoxRewardTemplate)?.GachaBox : null;
        var song = reward is SeasonSongRewardTemplate ? FindSeasonSong() : (reward as BeatmapRewardTemplate)?.Beatmap;
        Show(cardsFan, cards != null);
        Show(gachaBox, box != null);
        Show(songInfoElement, song != null);
        var emoji = (reward as EmojiRewardTemplate)?.emoji;
        Show(emojiElement, emoji != null);
        if (emojiElement) emojiElement.Setup(emoji);
        var levelled = reward is CallingCardRewardTemplate { callingCard: { showsSeasonLevel: true } counting } ? counting : null;
        Show(callingCardElement, levelled != null);
        if (callingCardElement) callingCardElement.Setup(levelled);
        if (cardsFan) cardsFan.Setup(cards, count);
        if (gachaBox) gachaBox.Setup(box);
        if (songInfoElement && song != null) songInfoElement.Setup(song);
        if (dynamicImage)
        {
            dynamicImage.Object.LocalScale = Vector3.One * (reward is CallingCardRewardTemplate ? bannerScale : 1);
            var isDrawnElsewhere = emojiElement && emoji != null || callingCardElement && levelled != null;
            if (!isDrawnElsewhere && GetStreamedPicture(reward) is { } streamed) dynamicImage.SetImage(streamed);
            else dynamicImage.SetImage(isDrawnElsewhere ? null : GetPicture(reward));
        }
        if (nameText) nameText.SetLoc(rewardElementTexts.GetShortTranslator(reward));
        ShowKind(reward, isCards: cards != null);
        ShowCounts(reward, count, isCards: cards != null);
        if (!amountText) return;
        // One needs no number.
        var showsNumber = count > 1 || verboseLabels;
        if (reward is HardGatePassRewardTemplate pass) amountText.SetLoc(pass.duration);
        else if (GetAmountLoc(reward, count, isCards: cards != null) is { Length: > 0 } own)
            amountText.SetLoc(
                showsNumber || cards != null || reward is CurrencyRewardTemplate ? TranslateWithAmount(own, reward, count) : null);
        else if (reward is CurrencyRewardTemplate) amountText.SetLoc(count);
        else if (reward is SeasonSongRewardTemplate && verboseLabels) amountText.SetLoc(rewardElementTexts.GetShortTranslator(reward));
        else if (reward is CosmeticGachaBoxRewardTemplate || count == 1 && reward is SeasonSongRewardTemplate)
            amountText.SetLocalisedText("?");
        else amountText.SetLoc(reward != null && showsNumber ? TamberLang.GetTranslator("card-case-selection-num-cards").Bind("numCards", count) : null);
    }

    /// <summary>A banner that counts a season's levels, as it will be at one of them.</summary>
    public void UpdateCallingCardLevel(BaseRewardTemplate? reward, int level)
    {
        if (callingCardElement && reward is CallingCardRewardTemplate { callingCard: { showsSeasonLevel: true } card })
            callingCardElement.Setup(new CallingCardTO(card.Root) { template = card, seasonLevel = level });
    }

    static void Show(Component? part, bool show)
    {
        if (part) part.Object.Active = show;
    }

    VantorAsset? GetPicture(BaseRewardTemplate? reward) => reward switch
    {
        CurrencyRewardTemplate currency => currency.Currency?.IconAsset,
        VenueRewardTemplate venue => venue.Venue?.smallIconAsset,
        TrackSkinRewardTemplate skin => skin.trackSkin?.GetIcon().Asset,
        EmojiRewardTemplate { emoji: { } emoji } => Of("cosmetics/emojis/" + emoji.idLabel),
        CosmeticGachaBoxRewardTemplate box => GetBoxPicture(box) ?? Of("icons/gift"),
        SeasonSongRewardTemplate when SeasonBox is { } box => box,
        SeasonSongRewardTemplate when FindSeasonSong() != null => null,
        SeasonSongRewardTemplate or FeaturedSongRewardTemplate => Of("icons/note"),
        HardGatePassRewardTemplate => Of("icons/play"),
        // For templates that have no part of their own for these.
        GachaBoxRewardTemplate { GachaBox: { } box } crate when !gachaBox && crate.TryExtractFixedCards() == null =>
            box.GetGachaBoxBakedImage(gameConfig),
        BeatmapRewardTemplate song when !songInfoElement => song.Beatmap?.Song.GetCover(),
        _ => null,
    };

    /// <summary>Of banners, players' pictures and skins, which a server may have sent.</summary>
    StreamableImage? GetStreamedPicture(BaseRewardTemplate? reward) => reward switch
    {
        CallingCardRewardTemplate card => card.callingCard?.streamedImage,
        ProfileIconRewardTemplate icon => icon.profileIcon?.icon,
        TrackSkinRewardTemplate skin => skin.trackSkin?.GetIcon().Streamed,
        // One of those that may come out of it.
        CosmeticGachaBoxRewardTemplate box when GetBoxPicture(box) == null =>
            cosmeticRewards.GetProfileIconsWithRewardTags(box.rewardTags, unownedOnly: true).FirstOrDefault()?.icon
                ?? cosmeticRewards.GetCallingCardsWithRewardTags(box.rewardTags, unownedOnly: true).FirstOrDefault()?.streamedImage,
        _ => null,
    };

    VantorAsset? GetBoxPicture(CosmeticGachaBoxRewardTemplate box) => cosmeticRewards.GetCosmeticBoxType(box) switch
    {
        CosmeticBoxType.TrackSkin => gameConfig.CosmeticSettings.skinBoxRewardImage,
        CosmeticBoxType.Emote => gameConfig.CosmeticSettings.emoteBoxRewardImage,
        CosmeticBoxType.Banner => gameConfig.CosmeticSettings.bannerBoxRewardImage,
        CosmeticBoxType.Avatar => gameConfig.CosmeticSettings.avatarBoxRewardImage,
        _ => gameConfig.CosmeticSettings.defaultRewardImg,
    } ?? box.rewardTags.Find(static tag => tag?.rewardImageAsset != null)?.rewardImageAsset;

    VantorAsset? SeasonBox => gameConfig.SeasonSettings.seasonBoxBakedImage;

    /// <summary>One of those that may come, where the season has no box for them.</summary>
    BeatmapTemplate? FindSeasonSong() =>
        SeasonBox != null || userSeasons.ActiveSeason?.beatmaps is not { } songs
            ? null : Array.Find(songs, song => !userBeatmaps.IsOwned(song)) ?? songs.FirstOrDefault();

    static VantorAsset Of(string id) => new() { id = id, name = id };
}
