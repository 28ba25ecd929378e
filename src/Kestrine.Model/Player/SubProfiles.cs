/*
 * Splits parts of the profile into records that share one base type and are stored together in the
 * profile's subProfileTOs list. To reach one, code has to search that list for its class, and be
 * ready for a profile that doesn't contain it yet. The Kind number identifies the class in saved
 * data, so it has to stay the same. The plain records at the end are entries in the lists of these
 * sub-profiles.
 */
namespace Kestrine.Model.Player;

[Family]
public partial class BaseSubProfileTO : TesselItem;

[Kind(2)]
public partial class ThemedBoxProfileTO : BaseSubProfileTO
{
    /// <summary>
    /// Stored with the boxes, so a comparison with the current cycle can show whether they are out
    /// of date.
    /// </summary>
    [F(1)] public long cycle;
    [F(2)] public partial List<ShopThemedBoxTemplate> Boxes { get; set; }
}

[Kind(3)]
public partial class PurchasingProfileTO : BaseSubProfileTO
{
    [F(1)] public List<PlayerPurchasingItemTO> items;
    /// <summary>
    /// Saved, so that numbering can go on in the next session without giving an id twice.
    /// </summary>
    [F(2)] public uint nextPurchaseId;
}

[Kind(4)]
public partial class LiveOpsBundlesProfileTO : BaseSubProfileTO
{
    [F(1)] public partial List<BaseLiveOpsBundleTemplate> forcedVisibleItems { get; set; }
    [F(2)] public partial List<BaseLiveOpsBundleTemplate> purchasedItems { get; set; }
    /// <summary>
    /// Entries carry a shop id and dates, where the two lists above hold just templates and can't
    /// tell one sale of a bundle from the next.
    /// </summary>
    [F(3)] public List<LiveOpsBundlesProfileEntryTO> trackedLiveOpsBundles;
    /// <summary>The dates of the sale in which the player bought each bundle. The same bundle may be on sale again later.</summary>
    [F(4)] public List<LiveOpsBundlesProfileEntryTO> purchasedTurns;
}

[Kind(5)]
public partial class FeaturedSongProfileTO : BaseSubProfileTO
{
    [F(1)] public long cycle;
    [F(2)] public partial BeatmapTemplate? featuredSong { get; set; }
}

[Kind(6)]
public partial class AttributionProfileTO : BaseSubProfileTO
{
    [F(1)] public string campaign;
    [F(2)] public string creative;
    [F(3)] public string adset;
}

[Kind(7)]
public partial class PlayerLiveOpsEventsTO : BaseSubProfileTO
{
    /// <summary>
    /// Can mix shuffle, leaderboard and totaliser events, which share the template and dates of
    /// their base class.
    /// </summary>
    [F(1)] public List<BaseLiveOpsEventTO> activeEvents;
    [F(2)] public partial List<BeatmapTemplate> recentBeatmapRolls { get; set; }
    [F(3)] public partial DateTime lastEndedUtcTime { get; set; }
    /// <summary>
    /// Kept beside the UTC time, since the offset between them can change when the player travels
    /// or the clocks change.
    /// </summary>
    [F(4)] public partial DateTime lastEndedLocalTime { get; set; }
}

[Kind(8)]
public partial class ReactivationBundlesHistoryTO : BaseSubProfileTO
{
    [F(1)] public List<ReactivationBundleHistoryTO> bundles;
}

[Kind(9)]
public partial class CampaignSongsProfileTO : BaseSubProfileTO
{
    [F(1)] public List<SongWeightingScore> weightingTags;
    [F(2)] public int taggingVersion;
    [F(3)] public int questionareAnsweredCount;
}

[Kind(10)]
public partial class IapTO : BaseSubProfileTO
{
    [F(1)] public partial DateTime LastPurchaseTime { get; set; }
}

[Kind(11)]
public partial class PlayerTrackSkinsTO : BaseSubProfileTO
{
    [F(1)] public partial List<LiveOpsTrackSkinTemplate> owned { get; set; }
    [F(2)] public List<SkinSetToGenreTO> skinsSetToGenres;
    /// <summary>
    /// One skin for the whole game, apart from the skins set for genres.
    /// </summary>
    [F(3)] public partial LiveOpsTrackSkinTemplate? globalSkin { get; set; }
}

[Kind(12)]
public partial class PlayerProfileIconsTO : BaseSubProfileTO
{
    [F(1)] public partial List<LiveOpsProfileIconTemplate> owned { get; set; }
}

[Kind(13)]
public partial class PlayerPromoIntersitialsTO : BaseSubProfileTO
{
    [F(1)] public List<PromoInterstitialStateTO> InterstitialStates;
}

[Record]
public partial class LiveOpsBundlesProfileEntryTO : TesselItem
{
    /// <summary>
    /// Together with the dates this identifies one sale: the same id with other dates is another
    /// turn.
    /// </summary>
    [F(1)] public string uniqueShopId;
    [F(2)] public partial DateTime startTime { get; set; }
    [F(3)] public partial DateTime endTime { get; set; }
    /// <summary>
    /// Whole US cents, so 4.99 dollars is 499. Stored here, so it can be read without the bundle's
    /// template.
    /// </summary>
    [F(6)] public int usdReportingCents;
}

[Record]
public partial class ReactivationBundleHistoryTO : TesselItem
{
    [F(1)] public partial ReactivationBundleTemplate? reactivationBundle { get; set; }
    [F(2)] public partial DateTime lastClaimTime { get; set; }
    /// <summary>
    /// A count beside the last claim time, so a limit on claims and a wait between them can be
    /// checked without a list of past claims.
    /// </summary>
    [F(3)] public int totalClaimCount;
}

[Record]
public partial class PromoInterstitialStateTO : TesselItem
{
    [F(1)] public partial PromoInterstitialTemplate? PromoInterstitial { get; set; }
    [F(2)] public uint ShowCount;
    [F(3)] public partial DateTime LastSeen { get; set; }
}
