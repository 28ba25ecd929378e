/*
 * Carries news about box slots, cards, cases, star milestones and venues from the code that makes
 * a change to the code that reacts to it, as small values without behaviour. A box template may be
 * null, so receivers have to allow for a slot event without one. Copying an event copies only the
 * reference to a dictionary in it, so sender and receivers share the same balance changes.
 */
namespace Kestrine.Rules.Boxes;

public readonly record struct CampaignGachaBoxSlotReadyToUnlockEvent(
    CampaignGachaBoxSlotTemplate SlotTemplate, GachaBoxTemplate? GachaBoxTemplate);
public readonly record struct CampaignGachaBoxSlotStartedUnlockingEvent(
    CampaignGachaBoxSlotTemplate SlotTemplate, bool AdSpeedUp, GachaBoxTemplate? GachaBoxTemplate);
public readonly record struct CampaignGachaBoxSlotSpedUpUsingVideoAdEvent(
    CampaignGachaBoxSlotTemplate SlotTemplate, GachaBoxTemplate? GachaBoxTemplate, TimeSpan AmountSpedUpBy);
/// <summary>
/// Two such events are equal only if they hold the same dictionary instance, since records compare
/// a Dictionary by reference and not by its entries.
/// </summary>
public readonly record struct CampaignGachaBoxSlotOpenEvent(
    CampaignGachaBoxSlotTemplate SlotTemplate, GachaBoxTemplate? GachaBoxTemplate, bool WasSkipped,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, int AmountOfGemsUsedToSkip);
public readonly record struct CampaignGachaBoxSlotForceOpenedEvent(
    CampaignGachaBoxSlotTemplate SlotTemplate, GachaBoxTemplate? GachaBoxTemplate,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, int AmountOfGemsUsedToSkip);
/// <summary>Sent when the displays of the slots have to be refreshed.</summary>
public readonly record struct RefreshCampaignGachaBoxVisuals;

/// <param name="OriginalUnavailableReward">The reward that was drawn, if it was unavailable and had to be replaced.</param>
public readonly record struct TieredGachas_PullResult(
    TieredGachaRewardTier? Tier, BaseRewardTemplate? Reward, BaseRewardTemplate? OriginalUnavailableReward);

public readonly record struct CardsReceivedEvent(CardTemplate Template, int Amount, bool AdReward, RewardSource Source);
public readonly record struct CardsConsumedEvent(CaseTemplate CaseTemplate, CardTemplate CardTemplate, int Amount);
/// <summary>
/// Has no data, so receivers learn only that the cache was cleared, not which cases were in it.
/// </summary>
public readonly record struct CaseSystemCacheClearedEvent;

public readonly record struct ClaimStarMilestoneEvent(
    StarMilestoneTemplate Milestone, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
public readonly record struct VenueUnlockedEvent(VenueTemplate Venue);
