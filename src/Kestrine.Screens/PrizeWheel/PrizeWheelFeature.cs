using Kestrine.Screens.PrizeWheel;

[assembly: Feature<PrizeWheelFeature>]

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Where tickets that were won in a showdown become prizes.</summary>
public sealed class PrizeWheelFeature : Feature
{
    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        var settings = Config.GameConfig.LiveOpsLeaderboardEventSettings;
        screens.AddDialog<SongLeaderboardEvent_ClaimRewardsDialog>(
            settings.gachaClaimRewardsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<SongLeaderboardEvent_RewardsDialog>(
            settings.gachaRewardsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<SongLeaderboardEvent_RewardInfoDialog>(settings.rewardInfoDialog);
        screens.AddDialog<SongLeaderboardEvent_BuyGachaTicketsDialog>(
            settings.buyGachaTicketsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}
