/*
 * Lists the kinds of rewards that products, replacements and other templates can give. Each
 * subclass of BaseRewardTemplate holds only what its kind needs, mostly a pointer to the thing
 * given, and for countable things an amount. BaseRewardCollectionTemplate bundles rewards of
 * different kinds, and CosmeticRewardTag links cosmetics to the rewards that ask for them by tag.
 */
namespace Kestrine.Model.Economy;

/// <summary>A reward that the game can give to players.</summary>
[Family]
public partial class BaseRewardTemplate : TesselItem;

[Kind(2)]
public partial class CurrencyRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial CurrencyDefinition? Currency { get; set; }
    [F(2)] public int Amount;
}

[Kind(3)]
public partial class ProfileIconRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial LiveOpsProfileIconTemplate? profileIcon { get; set; }
}

[Kind(6)]
public partial class BeatmapRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial BeatmapTemplate? Beatmap { get; set; }
}

[Kind(8)]
public partial class GachaBoxRewardTemplate : BaseRewardTemplate
{
    /// <summary>
    /// The box's PopulationSetting decides whether its songs or cards are chosen when the box is
    /// created or only when it is opened.
    /// </summary>
    [F(1)] public partial GachaBoxTemplate? GachaBox { get; set; }
}

[Kind(9)]
public partial class FeaturedSongRewardTemplate : BaseRewardTemplate
{
    /// <summary>
    /// Holds rules for picking a song, where BeatmapRewardTemplate names a certain one.
    /// </summary>
    [F(1)] public BeatmapPickerTemplate? BeatmapPicker;
}

[Kind(10)]
public partial class VenueRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial VenueTemplate? Venue { get; set; }
}

[Kind(11)]
public partial class HardGatePassRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial TimeSpan duration { get; set; }
}

[Kind(12)]
public partial class SeasonPremiumPassRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial LiveOpsSeasonTemplate? season { get; set; }
}

[Kind(13)]
public partial class EmojiRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial EmojiTemplate? emoji { get; set; }
}

[Kind(14)]
public partial class CallingCardRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial CallingCardTemplate? callingCard { get; set; }
}

[Kind(15)]
public partial class SeasonLevelRewardTemplate : BaseRewardTemplate
{
    /// <summary>The number of season levels that the player gains.</summary>
    [F(1)] public int NumLevels;
}

[Kind(17)]
public partial class CardRewardTemplate : BaseRewardTemplate
{
    /// <summary>
    /// If this card can't be given, CaseSettings supplies a replacement: first
    /// cardRewardPrimaryReplacement, then the secondary ones in order.
    /// </summary>
    [F(1)] public partial CardTemplate? card { get; set; }
    [F(2)] public int amount;
}

[Kind(18)]
public partial class SeasonSongRewardTemplate : BaseRewardTemplate
{
    /// <summary>
    /// Refers to the season by number, unlike SeasonPremiumPassRewardTemplate, which points to the
    /// season's template.
    /// </summary>
    [F(1)] public int seasonNumber;
}

[Kind(19)]
public partial class TrackSkinRewardTemplate : BaseRewardTemplate
{
    [F(1)] public partial LiveOpsTrackSkinTemplate? trackSkin { get; set; }
}

[Kind(20)]
public partial class CosmeticGachaBoxRewardTemplate : BaseRewardTemplate
{
    /// <summary>
    /// Cosmetics can be listed one by one, in a separate list for each type, or described by
    /// rewardTags.
    /// </summary>
    [F(1)] public partial CallingCardTemplate[] banners { get; set; }
    [F(2)] public partial EmojiTemplate[] emotes { get; set; }
    [F(3)] public partial LiveOpsTrackSkinTemplate[] trackSkins { get; set; }
    [F(4)] public partial LiveOpsProfileIconTemplate[] profileIcons { get; set; }
    [F(6)] public partial List<CosmeticRewardTag> rewardTags { get; set; }
}

[Record]
public partial class BaseRewardCollectionTemplate : TesselItem
{
    /// <summary>
    /// The entries can be of different kinds: a product that gives currency and a box has one
    /// CurrencyRewardTemplate and one GachaBoxRewardTemplate here.
    /// </summary>
    [F(1)] public BaseRewardTemplate[] Rewards;
}

[Record]
public partial class CosmeticRewardTag : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial VantorAsset? rewardImageAsset { get; set; }
}
