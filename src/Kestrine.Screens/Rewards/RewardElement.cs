using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Shows any kind of reward with its amount, for instance as a picture, a box, a card or a song's cover. Templates can omit any of the
/// elements.
/// </summary>
public sealed partial class RewardElement : UIElement
{
    [Inject] readonly RewardElementTexts rewardElementTexts = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    /// <summary>Shows the picture of rewards that have no element of their own in the template.</summary>
    [Authored] DynamicContextImage? dynamicImage = null;
    [Authored] DynamicContextImage? cosmeticBoxImage = null;
    [Authored] CostElement? costElement = null;
    [Authored] SongArtworkElement? songArtwork = null;
    [Authored] TrackSkinElement? trackSkinElement = null;
    [Authored] CosmeticElement? profileIconElement = null;
    [Authored] GachaBox2DElement? gachaBox = null;
    [Authored] CardsFanElement? cardsFan = null;
    [Authored] SongInfoElement? songInfoElement = null;
    /// <summary>Shows an animated emote. If null, a still picture is shown instead.</summary>
    [Authored] EmojiElement? emojiElement = null;
    /// <summary>
    /// Shows banners that display the season's level. If there is no <see cref="dynamicImage"/>, it shows all other banners, too.
    /// </summary>
    [Authored] CallingCardElement? callingCardElement = null;
    [Authored] TamberText? nameText = null;
    [Authored] TamberText? amountText = null, hardGateRewardTime = null;
    /// <summary>
    /// The scale of a banner's picture. Banners are three times as wide as high, so they can use the space that is left at the sides of
    /// other pictures.
    /// </summary>
    [Authored] float bannerScale = 1;
    /// <summary>On a banner, the label with the amount is moved up by this distance. On other pictures, it is at the lower edge.</summary>
    [Authored] float bannerAmountOffset = 0;

    BaseRewardTemplate? rewardPopulated;
    int countPopulated;
    float amountOffset;

    public void Clear() => Setup((RewardTemplateWrapper?)null);
    public void Setup(BaseRewardTemplate? reward) => Setup(RewardTemplateWrapper.Create(reward));

    public void Setup(RewardTemplateWrapper? rewardWrapper)
    {
        var reward = rewardWrapper?.FirstReward;
        var count = rewardWrapper?.Count ?? 0;
        if (reward == rewardPopulated && count == countPopulated && StaysAsDrawn(reward)) return;
        rewardPopulated = reward;
        countPopulated = count;

        var cards = reward is GachaBoxRewardTemplate fixedBox
            ? fixedBox.TryExtractFixedCards()?.card : (reward as CardRewardTemplate)?.card;
        Show(cardsFan, cards != null);
        if (cardsFan) cardsFan.Setup(cards, count);

        var box = cards == null ? (reward as GachaBoxRewardTemplate)?.GachaBox : null;
        Show(gachaBox, box != null);
        if (gachaBox) gachaBox.Setup(box);
        ShowSong(reward is SeasonSongRewardTemplate ? FindSeasonSong() : (reward as BeatmapRewardTemplate)?.Beatmap);
        Show(costElement, reward is CurrencyRewardTemplate);
        if (costElement && reward is CurrencyRewardTemplate money) costElement.Initialise(money.Currency, count);
        ShowCosmetic(reward);

        var pictured = FindPictured(reward);
        ShowPicture(cosmeticBoxImage, reward is CosmeticGachaBoxRewardTemplate ? pictured : null);
        ShowPicture(dynamicImage, HasOwnPart(reward) ? null : pictured);
        PlaceAmount(pictured is CallingCardRewardTemplate ? bannerAmountOffset : 0);

        if (nameText) nameText.SetLoc(rewardElementTexts.GetShortTranslator(reward, count));
        ShowKind(reward, isCards: cards != null);
        ShowCounts(reward, count, isCards: cards != null);
        ShowAmount(reward, count, cards);
    }

    /// <summary>
    /// Whether the elements can stay as they are if the same reward is set again. Emotes and banners have to restart their animation, and
    /// the picture of a random reward depends on what the player owns by now.
    /// </summary>
    static bool StaysAsDrawn(BaseRewardTemplate? reward) =>
        reward is not (null or EmojiRewardTemplate or CallingCardRewardTemplate or SeasonSongRewardTemplate
            or CosmeticGachaBoxRewardTemplate);

    /// <summary>Shows how a banner with the season's level will look at the given level.</summary>
    public void UpdateCallingCardLevel(int level)
    {
        if (callingCardElement && rewardPopulated is CallingCardRewardTemplate { callingCard: { showsSeasonLevel: true } card })
            callingCardElement.Setup(new CallingCardTO(card.Root) { template = card, seasonLevel = level });
    }

    static void Show(Component? part, bool show) => GameObjectUtils.SetActiveIfExists(part, show);

    void ShowSong(BeatmapTemplate? beatmap)
    {
        Show(songInfoElement, beatmap != null);
        Show(songArtwork, beatmap != null);
        if (beatmap == null) return;
        if (songInfoElement) songInfoElement.Setup(beatmap);
        if (songArtwork) songArtwork.Setup(beatmap.Song);
    }

    void ShowCosmetic(BaseRewardTemplate? reward)
    {
        var emoji = (reward as EmojiRewardTemplate)?.emoji;
        Show(emojiElement, emoji != null);
        if (emojiElement) emojiElement.Setup(emoji);
        var banner = HasOwnPart(reward) ? (reward as CallingCardRewardTemplate)?.callingCard : null;
        Show(callingCardElement, banner != null);
        if (callingCardElement) callingCardElement.Setup(banner);
        var skin = (reward as TrackSkinRewardTemplate)?.trackSkin;
        Show(trackSkinElement, skin != null);
        if (trackSkinElement && skin != null) trackSkinElement.Setup(skin, skin.genreLimits.FirstOrDefault(), selectCB: null);
        var face = (reward as ProfileIconRewardTemplate)?.profileIcon;
        Show(profileIconElement, face != null);
        if (!profileIconElement || face == null) return;
        profileIconElement.ShowOnly();
        profileIconElement.ShowPicture(face.icon);
    }

    bool HasOwnPart(BaseRewardTemplate? reward) => reward switch
    {
        CurrencyRewardTemplate => costElement != null,
        GachaBoxRewardTemplate box => gachaBox != null || box.TryExtractFixedCards() != null,
        BeatmapRewardTemplate { Beatmap: not null } => songArtwork || songInfoElement && songInfoElement.HasArtwork,
        EmojiRewardTemplate => emojiElement != null,
        CallingCardRewardTemplate card => callingCardElement != null && (!dynamicImage || card.callingCard is { showsSeasonLevel: true }),
        TrackSkinRewardTemplate => trackSkinElement != null,
        ProfileIconRewardTemplate => profileIconElement != null,
        CosmeticGachaBoxRewardTemplate => cosmeticBoxImage != null,
        _ => false,
    };

    /// <summary>
    /// Returns the reward whose picture is shown. For a random cosmetic without a picture of its own, this is one of the possible
    /// cosmetics.
    /// </summary>
    BaseRewardTemplate? FindPictured(BaseRewardTemplate? reward) =>
        reward is CosmeticGachaBoxRewardTemplate box && GetBoxPicture(box) == null
            ? TransactionStepRewarderHelper.ToReward(cosmeticRewards.FindContentToBeRewarded(box)) ?? reward : reward;

    void PlaceAmount(float offset)
    {
        if (!amountText || offset == amountOffset) return;
        amountText.Rect!.AnchoredPosition += new Vector2(0, offset - amountOffset);
        amountOffset = offset;
    }

    void ShowPicture(DynamicContextImage? image, BaseRewardTemplate? reward)
    {
        if (!image) return;
        image.Object.LocalScale = Vector3.One * (reward is CallingCardRewardTemplate ? bannerScale : 1);
        if (GetStreamedPicture(reward) is { } streamed) image.SetImage(streamed);
        else image.SetImage(GetPicture(reward));
    }

    VantorAsset? GetPicture(BaseRewardTemplate? reward) => reward switch
    {
        CurrencyRewardTemplate currency => currency.Currency?.IconAsset,
        VenueRewardTemplate venue => venue.Venue?.smallIconAsset,
        TrackSkinRewardTemplate skin => skin.trackSkin?.GetIcon().Asset,
        EmojiRewardTemplate { emoji: { } emoji } => Of("cosmetics/emojis/" + emoji.idLabel),
        CosmeticGachaBoxRewardTemplate box => GetBoxPicture(box) ?? Of("boxes/kinds/style"),
        SeasonSongRewardTemplate when SeasonBox is { } box => box,
        SeasonSongRewardTemplate when FindSeasonSong() != null => null,
        SeasonSongRewardTemplate or FeaturedSongRewardTemplate or BeatmapRewardTemplate { Beatmap: null } => Of("icons/note"),
        HardGatePassRewardTemplate => Of("icons/pass"),
        GachaBoxRewardTemplate crate => crate.GachaBox?.GetGachaBoxBakedImage(gameConfig),
        BeatmapRewardTemplate song => song.Beatmap?.Song.GetCover(),
        _ => null,
    };

    /// <summary>Returns the picture of a banner, a profile icon or a track skin. A server may have sent it.</summary>
    StreamableImage? GetStreamedPicture(BaseRewardTemplate? reward) => reward switch
    {
        CallingCardRewardTemplate card => card.callingCard?.streamedImage,
        ProfileIconRewardTemplate icon => icon.profileIcon?.icon,
        TrackSkinRewardTemplate skin => skin.trackSkin?.GetIcon().Streamed,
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

    /// <summary>
    /// Returns one of the season's songs, whose cover is shown for all of them. Null if the season has the picture of a box instead.
    /// </summary>
    BeatmapTemplate? FindSeasonSong() =>
        SeasonBox != null || userSeasons.ActiveSeason?.beatmaps is not { } beatmaps
            ? null : Array.Find(beatmaps, beatmap => !userBeatmaps.IsOwned(beatmap)) ?? beatmaps.FirstOrDefault();

    static VantorAsset Of(string id) => new() { id = id, name = id };
}
