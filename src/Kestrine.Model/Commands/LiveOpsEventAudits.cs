/*
 * Commands for live events: claiming and collecting deeplink rewards, starting and ending events,
 * and taking part in totaliser events. A deeplink reward has one command for the claim and another
 * for the collection, both with the reward's template. The totaliser commands name their event,
 * except the one for track skins, which works by genre.
 */
namespace Kestrine.Model.Commands;

[Kind(69)]
public partial class LiveOpsDeeplinkClaimLink_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public LiveOpsDeeplinkRewardTemplate? liveOpsDeeplinkReward;
    /// <summary>
    /// The collect command doesn't have this id, so analytics can only get it from the claim.
    /// </summary>
    [F(2)] public string campaignIdForAnalytics;
}

[Kind(70)]
public partial class LiveOpsDeeplinkCollectRewards_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public LiveOpsDeeplinkRewardTemplate? liveOpsDeeplinkReward;
}

[Kind(77)]
public partial class LiveOpsEvent_Start_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? eventToStart { get; set; }
}

[Kind(78)]
public partial class LiveOpsEvent_End_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? eventToEnd { get; set; }
}

[Kind(106)]
public partial class LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
}

[Kind(107)]
public partial class LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
    /// <summary>
    /// A position and not an id. If the event's rewards are reordered between the run on the device
    /// and the one on the server, the same command claims a different reward.
    /// </summary>
    [F(2)] public int rewardIndex;
}

[Kind(108)]
public partial class LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
    /// <summary>
    /// Only one song of the swap is named. The other has to be worked out when the command runs,
    /// with the same outcome on the device and on the server.
    /// </summary>
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
}

[Kind(109)]
public partial class LiveOpsTotaliserEvent_BoostSongPoints_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
}

[Kind(110)]
public partial class LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial SongGenreTemplate? genre { get; set; }
    [F(2)] public partial LiveOpsTrackSkinTemplate? trackSkin { get; set; }
}
