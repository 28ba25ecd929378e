/*
 * Registers a signal for each listed event type in the container that the caller passes, and keeps
 * no state of its own. Senders and listeners meet by resolving the signal of the same event type,
 * so the type alone decides who hears what.
 */
namespace Kestrine.Screens.Shell;

/// <summary>
/// What the rules raise and anybody in a session may listen to. Without a signal here, or one that a feature binds, an event reaches
/// nobody.
/// </summary>
static class RuleSignals
{
    /// <summary>
    /// The lines are in alphabetical order and none uses the result of another, so a new event can
    /// go wherever it sorts.
    /// </summary>
    public static void Bind(DiVantorContainer container)
    {
        container.BindSignal<AdTotaliserUpdatedEvent>();
        container.BindSignal<BasicProfileInfoChangedEvent>();
        container.BindSignal<BeatmapUnlockedEvent>();
        container.BindSignal<BuyShopItemCompleteEvent>();
        container.BindSignal<CaseSystemCacheClearedEvent>();
        container.BindSignal<EventEndedEvent>();
        container.BindSignal<EventStartedEvent>();
        container.BindSignal<GradeCountsChangedEvent>();
        container.BindSignal<HardGatePassTimeAddedEvent>();
        container.BindSignal<HighScoreChangedEvent>();
        container.BindSignal<LikedBeatmapsUpdatedEvent>();
        container.BindSignal<MorvicAnalyticEvent>();
        container.BindSignal<PlayerNameChangedEvent>();
        container.BindSignal<RefreshCampaignGachaBoxVisuals>();
        container.BindSignal<RhythmGameEndedEvent>();
        container.BindSignal<RhythmGameStartedEvent>();
        container.BindSignal<Season_LeveledUpEvent>();
        container.BindSignal<Season_LevelRewardClaimedEvent>();
        container.BindSignal<Season_PremiumPassClaimed>();
        container.BindSignal<Season_SeasonChangedEvent>();
        container.BindSignal<ShopSystemItemsUpdatedEvent>();
        container.BindSignal<ShowdownStateChanged>();
        container.BindSignal<ShowdownUserScoreChangedEvent>();
        container.BindSignal<SongCollectionDataChanged>();
        container.BindSignal<TotaliserEventRewardClaimedEvent>();
        // Each closed generic type is a type of its own: a listener for seen currency steps hears
        // nothing of seen songs. A new kind of step therefore needs its own line here, and another
        // one below if its unseen event is to be heard.
        container.BindSignal<TransactionStepSeenEvent<CurrencyTransactionStep>>();
        container.BindSignal<TransactionStepSeenEvent<SongAddedTransactionStep>>();
        container.BindSignal<TransactionStepSeenEvent<VenueUnlockedTransactionStep>>();
        container.BindSignal<TransactionStepUnseenEvent<CurrencyTransactionStep>>();
        container.BindSignal<TransactionStepUnseenEvent<SongAddedTransactionStep>>();
        container.BindSignal<TutorialBeatmapRemovedEvent>();
        container.BindSignal<VenueUnlockedEvent>();
    }
}
