using Kestrine.Screens.PrizeWheel;

[assembly: Feature<PrizeWheelFeature>]

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Where tickets that were won in a showdown become prizes.</summary>
public sealed class PrizeWheelFeature : Feature
{
    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<SongLeaderboardEvent_ClaimRewardsDialog>("screens/prize_wheel/claim_rewards_dialog");
        screens.AddDialog<SongLeaderboardEvent_RewardsDialog>("screens/prize_wheel/rewards_dialog");
        screens.AddDialog<SongLeaderboardEvent_RewardInfoDialog>("screens/prize_wheel/reward_info_dialog");
        screens.AddDialog<SongLeaderboardEvent_BuyGachaTicketsDialog>("screens/prize_wheel/buy_tickets_dialog");
    }
}
