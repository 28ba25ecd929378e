/*
 * Defines the audits for a player's own profile and social feed: name, brags, cosmetics, playlist
 * and attribution. Each is a MorvicCmdAudit that carries the arguments of one action and has no
 * logic of its own. Its Kind number tells it apart from other audits, so a new audit needs a
 * number that no other MorvicCmdAudit uses. Single templates are nullable partial properties, so
 * reading one runs accessor code, while simple values are plain fields.
 */
namespace Kestrine.Model.Commands;

[Kind(5)]
public partial class SetPlayerName_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string name;
}

[Kind(25)]
public partial class FriendBragReceived_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Carries the whole push payload, so the sender, beatmap and score come with it, whereas the
    /// audit for a sent brag names just the target and the beatmap.
    /// </summary>
    [F(1)] public Nudge_Notification? Brag;
}

[Kind(26)]
public partial class FriendBragSent_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string targetPlayerId;
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
}

[Kind(27)]
public partial class FriendLeaderboardSynced_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BeatmapTemplate? beatmap { get; set; }
    [F(2, Repeated)] public ClideAndScoreTO[] entries;
}

[Kind(28)]
public partial class HideBrag_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string bragId;
}

[Kind(64)]
public partial class SetAppleMusicPlaylistId_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string playlistId;
}

[Kind(67)]
public partial class ClaimAppleMusicSignup_MorvicAudit : MorvicCmdAudit
{
    [F(2)] public partial BeatmapTemplate[] matchedBeatmaps { get; set; }
}

[Kind(75)]
public partial class SetCallingCard_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial CallingCardTemplate? callingCard { get; set; }
}

[Kind(97)]
public partial class UpdateAttribution_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string campaign;
    [F(2)] public string creative;
    [F(3)] public string adset;
    /// <summary>
    /// Each set flag stands beside its string, so one audit can carry any subset of the three
    /// values: with just setAdset true, campaign and creative are not marked as set.
    /// </summary>
    [F(4)] public bool setCampaign;
    [F(5)] public bool setCreative;
    [F(6)] public bool setAdset;
}

[Kind(99)]
public partial class SetPerfectPlusColourOverride_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial RhythmGameScoreColourCollection? ColourOverride { get; set; }
}

[Kind(100)]
public partial class SetPlayerCustomisation_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public PlayerCustomisationsAuditData? Data;
}

[Kind(111)]
public partial class SetProfileIcon_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial LiveOpsProfileIconTemplate? profileIcon { get; set; }
}

[Kind(112)]
public partial class SetGlobalTrackSkin_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial LiveOpsTrackSkinTemplate? trackSkin { get; set; }
}
