/*
 * Key beginnings that keep the kinds of markers apart within the shared lists of UserRoosters.
 * Open-ended queries compare only the start of a key, so no value here may begin with another one.
 * Changing a value would leave the keys already saved in profiles unmatched.
 */
namespace Kestrine.Rules.Tools;

// A marker's key consists of the prefix for its kind and the id of the marked thing. Keys are saved in the profile.
public sealed partial class UserRoosters
{
    public const string NewsHasBeenSeen_Prefix = "ns_";
    public const string LiveopsNewsHasBeenSeen_Prefix = "lns_";
    public const string NewsDate_Prefix = "nd_";
    public const string LiveopsNewsDate_Prefix = "lnd_";
    /// <summary>
    /// The underscore ends the prefix: a search for "s_" finds "s_12", but neither "sf_12" nor
    /// "ts_12".
    /// </summary>
    public const string NewSongs_Prefix = "s_";
    public const string NewGrade_Prefix = "g_";
    public const string NewShopItems_Prefix = "h_";
    public const string NewShopItemsClaimable_Prefix = "o_";
    public const string LiveOpsEvent_Started_Prefix = "es_";
    public const string LiveOpsEvent_CompleteNotSeen_Prefix = "ecns_";
    public const string NewSeasonPassLevel_Prefix = "nspl_";
    public const string PremiumPassNotSeen = "ppns";
    public const string Support_Prefix = "px_";
    public const string Support_SubMenu_Prefix = "pxs_";
    public const string RankBrag_Prefix = "rb_";
    public const string CallingCards_Prefix = "b_";
    public const string Emojis_Prefix = "e_";
    public const string TrackSkins_Prefix = "ts_";
    public const string ProfileIcon_Prefix = "pi_";
    public const string Shop_FullScreenAlert_Prefix = "sf_";
    public const string Shop_BubbleAlert_Prefix = "sb_";
    public const string Shop_Rooster_Prefix = "sr_";
    /// <summary>
    /// This key and the next share the start "new_rank_", so only their full texts tell them apart.
    /// </summary>
    public const string NewRankHomepage = "new_rank_homepage";
    public const string NewRankLeaderboard = "new_rank_leaderboard";
}
