/*
 * Registers the classes that mark, collect, describe and show rewards, and the dialogs that they
 * open. BindFrontend and BindPlay both bind TransactionStepRewarderHelper and RewardElementTexts,
 * so whatever these two need injected must be available in both places, unless it is optional.
 */
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;

[assembly: Feature<RewardsFeature>]

namespace Kestrine.Screens.Rewards;

/// <summary>Adds everything that shows players their rewards.</summary>
public sealed class RewardsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<TransactionStepRewarderHelper>();
        container.Bind<CurrencyCollector>();
        container.Bind<GenericRewardProcess>();
        // Added to a collection, as one home popup among others. It gets the helper, the collector
        // and the process from the bindings above.
        container.BindCollection<IHomePopup>().From<UnseenRewards>();
        container.Bind<RewardElementTexts>().Lazy();
    }

    public override void BindPlay(DiVantorContainer container)
    {
        container.Bind<TransactionStepRewarderHelper>();
        container.Bind<RewardElementTexts>().Lazy();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<GenericRewardScreen>(templates.GenericRewardScreen, ScreenPersistenceType.DestroyWhenContextDisabled);
        // Without this dialog, a replacement is shown without an explanation.
        if (Config.GameConfig.LiveOpsLeaderboardEventSettings.rewardReplacementDialog is { } replacement)
            screens.AddDialog<ReplacementRewardDialog>(replacement);
        screens.AddDialog<RemovalDialog>(templates.SongRemovalDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<NotEnoughLikesForWishlistBoxDialog>(templates.NotEnoughLikesForWishlistBoxDialog);
    }
}
