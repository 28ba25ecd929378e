/*
 * Messages about changes to the player's songs; UserBeatmaps dispatches those for removed,
 * disabled, returning and silently replaced songs while it updates its lists.
 */
namespace Kestrine.Rules.Songs;

public enum BeatmapRemovedFromCampaignReason { NotInLocalisedCampaign, SongIsInternal, BeatmapNull, SongNull }

public readonly record struct BeatmapDisabledEvent(BeatmapTemplate BeatmapTemplate);
/// <summary>
/// Raised for a song that returns from the disabled list; one that returns from the removed list
/// raises BeatmapRestoredToCampaignEvent.
/// </summary>
public readonly record struct BeatmapReenabledEvent(BeatmapTemplate BeatmapTemplate);
public readonly record struct BeatmapRestoredToCampaignEvent(BeatmapTemplate BeatmapTemplate);
/// <summary>
/// BeatmapTemplate is null when the reason is BeatmapNull.
/// </summary>
public readonly record struct BeatmapRemovedFromCampaignEvent(
    BeatmapTemplate? BeatmapTemplate, BeatmapRemovedFromCampaignReason ReasonForRemoval);
public readonly record struct BeatmapSilentlyReplacedEvent(BeatmapReplacementTemplate BeatmapReplacementTemplate);
public readonly record struct BeatmapRemovalCompensationEvent(
    uint RemovedBeatmapId, BeatmapTemplate? CompensationBeatmap, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
/// <summary>
/// Raised once per cleanup, however many tutorial songs it removed.
/// </summary>
public readonly record struct TutorialBeatmapRemovedEvent;
public readonly record struct LocalisedCampaignChangeEvent(
    LocalisedCampaignDataTO LocalisedCampaignDataBefore, LocalisedCampaignDataTO LocalisedCampaignDataAfter);
public readonly record struct SongCollectionDataChanged(bool OwnedListChanged, bool SongDetailChanged);
public readonly record struct LikedBeatmapsUpdatedEvent(int NumAdded, int NumRemoved);
