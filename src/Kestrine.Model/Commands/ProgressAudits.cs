/*
 * Defines the audits for progress and for what a player has already seen: cheats, roosters,
 * transactions, first-time flags and counters, questionnaires and rewards for removed content.
 * Each audit only carries arguments, and its Kind number must differ from that of other
 * MorvicCmdAudit classes, including those for the profile, shop and video ads.
 * QuestionnaireQuestionAnswer is a plain record without a Kind, since it travels inside
 * AnswerQuestionnaire_MorvicAudit.
 */
namespace Kestrine.Model.Commands;

/// <summary>
/// The numbers are written out because Cheat_MorvicAudit carries them as data, so a member must
/// keep its number. 2 is unassigned, the REMOVED_ members still hold 9 to 12, and the next number
/// after the last is 42.
/// </summary>
public enum CheatType : short
{
    NA = 0,
    Currency = 1,
    SkipTime = 3,
    UnlockAllSongs = 4,
    UnlockCurrentRecordBoxSongs = 5,
    CompleteSongWithStars = 6,
    ForceGachaBox = 7,
    SkipTutorial = 8,
    REMOVED_RemoveSong = 9,
    REMOVED_RemoveBeatmap = 10,
    REMOVED_RemoveSongWithDisable = 11,
    REMOVED_ClearRemovals = 12,
    LockSong = 13,
    UnlockSong = 14,
    GiveShowdownEnergy = 15,
    SongScore = 16,
    CompleteBonusCards = 17,
    ChangeBaseLocation = 18,
    ChangeLocalisedCampaign = 19,
    ClearDeeplinkRewards = 20,
    ClearAppleMusicReward = 21,
    SetBeatmapPlayCount = 22,
    SetKeepSongsNotInCampaign = 23,
    AddHardGatePassTime = 24,
    ClearAllPendingIAPState = 25,
    GiveGameHubGiftable = 26,
    ForceShowLiveOpsBundle = 27,
    SetLiveOpsDeeplinkViewerType = 28,
    ForceVideoAdsProfile = 29,
    LeaderboardEvent_SetScore = 30,
    LeaderboardEvent_SetSkill = 31,
    CardCaseForceAmount = 32,
    SetNextSpinAsGrandPrize = 33,
    ClearOwnedTrackSkins = 34,
    UnlockCallingCard = 35,
    UnlockProfileIcon = 36,
    UnlockTrackSkin = 37,
    UnlockEmoji = 38,
    ClearTotaliserSongs = 39,
    UnlockAllSongsOfGenre = 40,
    SetNameUidNeedsSync = 41,
}

/// <summary>
/// Numbered by position: FriendRequests is 0, SocialFeed 1 and HyidLoginPrompt 2. Add new members
/// at the end, or the later ones shift.
/// </summary>
public enum DatedRoosterType { FriendRequests, SocialFeed, HyidLoginPrompt }

[Kind(3)]
public partial class SetPromoInterstitialSeen_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial PromoInterstitialTemplate? PromoInterstitial { get; set; }
}

[Kind(4)]
public partial class Cheat_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public CheatType cheat;
    /// <summary>
    /// One class serves all cheats, so the value, string and long fields are general slots whose
    /// meaning depends on the chosen CheatType.
    /// </summary>
    [F(2)] public int value1;
    [F(3)] public string string1;
    [F(4)] public int value2;
    [F(5)] public long longvalue1;
    [F(6)] public bool dontMarkTransactionsAsSeen;
}

[Kind(6)]
public partial class MarkSeenRooster_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string query;
    [F(2)] public bool openEnded;
    /// <summary>
    /// Lets one audit cover several queries, beside the single query above.
    /// </summary>
    [F(3, Repeated)] public string[] queries;
}

[Kind(13)]
public partial class AddRooster_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string query;
    [F(2)] public bool openEnded;
}

[Kind(20)]
public partial class MarkTransactionStepSeen_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Takes a list of uids for transaction steps, whereas MarkTransactionSeen_MorvicAudit takes
    /// one uid for a transaction.
    /// </summary>
    [F(1)] public List<int> uids;
}

[Kind(24)]
public partial class MarkSeenDatedRooster_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// A numeric key; roosters with a text key go through MarkSeenStringDatedRooster_MorvicAudit,
    /// so the two key types do not mix.
    /// </summary>
    [F(1)] public int key;
    [F(2)] public partial DateTime date { get; set; }
}

[Kind(29)]
public partial class MarkSeenStringDatedRooster_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public string key;
    [F(2)] public partial DateTime date { get; set; }
}

[Kind(33)]
public partial class SetFtueFlag_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial FtueFlag? Flag { get; set; }
    [F(2)] public bool Value;
}

[Kind(34)]
public partial class ModifyFtueCounter_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial FtueCounter? counter { get; set; }
    [F(2)] public int changeDelta;
    [F(3)] public bool resetToZero;
    /// <summary>
    /// Combines the two changes above in one audit. By the field names, a counter at 4 with a
    /// changeDelta of 2 goes to 6 by the delta alone, to 0 by resetToZero, and to 2 by this flag.
    /// </summary>
    [F(4)] public bool resetToZeroAndApplyDelta;
}

[Kind(35)]
public partial class ClaimSongRemovalReward_MorvicAudit : MorvicCmdAudit
{
    [F(2)] public uint forBeatmapRemovedId;
}

[Kind(36)]
public partial class RemoveSeenStringDatedRooster_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// Has the same three fields as MarkSeenRooster_MorvicAudit, so entries can be named by one
    /// query or by several.
    /// </summary>
    [F(1)] public string query;
    [F(2)] public bool openEnded;
    [F(3, Repeated)] public string[] queries;
}

[Kind(37)]
public partial class MarkTransactionSeen_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public int uid;
}

[Kind(38)]
public partial class SelectFtueStarterSong_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BeatmapTemplate? Beatmap { get; set; }
}

[Kind(68)]
public partial class ClaimFreeSongChoicePromo_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial FreeSongChoicePromoTemplate? template { get; set; }
    [F(2)] public partial BeatmapTemplate? beatmapChoice { get; set; }
}

[Kind(98)]
public partial class AnswerQuestionnaire_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial QuestionnaireTemplate? questionnaire { get; set; }
    [F(2)] public List<QuestionnaireQuestionAnswer> answers;
}

[Kind(114)]
public partial class ClaimCosmeticRemovalReward_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public uint cosmeticId;
    /// <summary>
    /// Says which kind of cosmetic cosmeticId refers to, as the number alone does not.
    /// </summary>
    [F(2)] public CosmeticType cosmeticType;
}

[Kind(115)]
public partial class ClaimSongsDisabledReward_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// A list, so one claim can cover several disabled beatmaps.
    /// </summary>
    [F(1)] public List<uint> disabledBeatmapIds;
}

[Record]
public partial class QuestionnaireQuestionAnswer : TesselItem
{
    [F(1)] public partial QuestionnaireQuestionTemplate? question { get; set; }
    /// <summary>
    /// A list, so one question can have more than one chosen answer. The entries are indexes, so
    /// they depend on the order of the question's answers.
    /// </summary>
    [F(2)] public List<int> answerIndexes;
}
