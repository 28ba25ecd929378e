/*
 * Turns reward templates into the reward objects of an offer, and reads songs and currency totals
 * back out of such objects. CreateReward picks the object by the template's type and uses
 * LiveOpsBundlesSystem to fill song boxes. The song methods all end in Extract, which differs only
 * in whether it reads a selection's drawn songs or its whole pool. Bundles are searched
 * recursively, both for songs and for currency.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Creates the rewards of offers, and finds the songs in them.</summary>
public sealed class PurchasingUtils
{
    /// <summary>
    /// Holds the same origin in two forms: songs receive both values, while other rewards that take
    /// their source from here use only RewardSource.
    /// </summary>
    public readonly record struct RewardSourceData(RewardSource RewardSource, BeatmapRewardSource BeatmapRewardSource);

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsBundlesSystem liveOpsBundlesSystem = null!;

    TesselRoot Root => gameConfig.Root;

    /// <summary>Returns null for a kind of reward that can't be part of an offer.</summary>
    /// <param name="baseTemplateId">
    /// The id of the bundle. The songs of its boxes are derived from this id, so that the player sees the same ones each time.
    /// </param>
    public BaseRewardTO? CreateReward(uint baseTemplateId, BaseRewardTemplate? rewardTemplate, RewardSourceData source) =>
        rewardTemplate switch
    {
        BeatmapRewardTemplate song =>
            new BeatmapRewardTO(Root) { Beatmap = song.Beatmap, RewardedSource = source.BeatmapRewardSource, Source = source.RewardSource },
        CurrencyRewardTemplate { Currency: { } currency } reward =>
            new CurrencyRewardTO(Root) { Currency = CurrencyAmounts.Create(currency, reward.Amount), Source = source.RewardSource },
        HardGatePassRewardTemplate => new BasicTemplateRewardTO(Root) { rewardTemplate = rewardTemplate, Source = source.RewardSource },
        CardRewardTemplate cards => new CardRewardTO(Root) { Card = cards.card, amount = cards.amount },
        GachaBoxRewardTemplate { GachaBox: { } box } =>
            new GachaBoxRewardTO(Root) { GachaBox = liveOpsBundlesSystem.GenerateGachaBoxFromGachaBox(baseTemplateId, box) },
        EmojiRewardTemplate emoji => new EmojiRewardTO(Root) { emojiTemplate = emoji.emoji, Source = RewardSource.IAP },
        ProfileIconRewardTemplate icon =>
            new ProfileIconRewardTO(Root) { profileIconTemplate = icon.profileIcon, Source = RewardSource.IAP },
        CallingCardRewardTemplate card =>
            new CallingCardRewardTO(Root) { callingCardTemplate = card.callingCard, Source = RewardSource.IAP },
        TrackSkinRewardTemplate skin => new TrackSkinRewardTO(Root) { trackSkinTemplate = skin.trackSkin, Source = RewardSource.IAP },
        CosmeticGachaBoxRewardTemplate box =>
            new CosmeticGachaBoxRewardTO(Root) { cosmeticGachaBoxTemplate = box, Source = RewardSource.IAP },
        _ => null,
    };

    /// <summary>
    /// Appends to the caller's list without clearing it, so several collections can be gathered in
    /// one list. A null collection adds nothing.
    /// </summary>
    public static void GetBeatmapsFromRewardCollection(BaseRewardCollectionTO? rewardCollection, List<BeatmapTemplate> toPopulate) =>
        ExtractBeatmaps(rewardCollection?.Rewards ?? [], toPopulate);

    public static void GetBeatmapPoolFromRewardCollection(BaseRewardCollectionTO? rewardCollection, List<BeatmapTemplate> toPopulate) =>
        ExtractBeatmapPool(rewardCollection?.Rewards ?? [], toPopulate);

    /// <summary>Adds to the list all songs that the rewards give.</summary>
    public static void ExtractBeatmaps(IEnumerable<BaseRewardTO?> rewardTOs, List<BeatmapTemplate> toPopulate) =>
        Extract(rewardTOs, toPopulate, selection => selection.beatmaps);

    /// <summary>Adds to the list all songs that could have been drawn for the rewards, including the drawn ones.</summary>
    public static void ExtractBeatmapPool(IEnumerable<BaseRewardTO?> rewardTOs, List<BeatmapTemplate> toPopulate) =>
        Extract(rewardTOs, toPopulate, selection => selection.beatmapPool);

    /// <summary>
    /// The selector decides what a box or featured song contributes, while a directly given song is
    /// added either way. Take a bundle with song A and a box that drew B from a pool of B and C:
    /// with beatmaps the list becomes A, B, and with beatmapPool it becomes A, B, C.
    /// </summary>
    static void Extract(
        IEnumerable<BaseRewardTO?> rewardTOs, List<BeatmapTemplate> toPopulate, Func<BeatmapSelectionTO, List<BeatmapTemplate>> getSongs)
    {
        foreach (var reward in rewardTOs)
        {
            // The bundle's contents are added by the recursive call. The bundle itself then
            // matches no arm of the switch below and adds nothing more.
            if (reward is LiveOpsBundleRewardTO bundle) Extract(bundle.rewards, toPopulate, getSongs);
            var beatmaps = reward switch
            {
                BeatmapRewardTO { Beatmap: { } beatmap } => [beatmap],
                GachaBoxRewardTO { GachaBox.beatmapSelection: { } selection } => getSongs(selection),
                FeaturedSongRewardTO { BeatmapSelection: { } selection } => getSongs(selection),
                _ => [],
            };
            // The check covers songs that were in the list before the call, so a song keeps its
            // first position and appears once even across several calls.
            foreach (var beatmap in beatmaps)
                if (beatmap != null && !toPopulate.Contains(beatmap)) toPopulate.Add(beatmap);
        }
    }

    /// <summary>
    /// Adds up one currency, including amounts inside bundles: 100 coins next to a bundle with 50
    /// coins and 10 gems give 150 for coins. A null currency or null list gives 0. Sum throws an
    /// OverflowException if the total exceeds the range of int.
    /// </summary>
    public static int ExtractTotalCurrencyAmount(IEnumerable<BaseRewardTO?>? rewardTOs, CurrencyDefinition? currency) =>
        currency == null ? 0 : rewardTOs?.Sum(reward => reward switch
    {
        CurrencyRewardTO { Currency: { } amount } when amount.currency == currency => amount.amount,
        LiveOpsBundleRewardTO bundle => ExtractTotalCurrencyAmount(bundle.rewards, currency),
        _ => 0,
    }) ?? 0;
}
