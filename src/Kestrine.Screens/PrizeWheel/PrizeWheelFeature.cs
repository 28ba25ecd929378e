/*
 * Registers the prize wheel's four dialogs with the frontend's screens, pairing each dialog type
 * with a template from the leaderboard event settings in the game configuration; the assembly
 * attribute names the class as a feature.
 */
using Kestrine.Screens.PrizeWheel;

[assembly: Feature<PrizeWheelFeature>]

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Adds the wheel on which players win prizes with their tickets from a showdown.</summary>
public sealed class PrizeWheelFeature : Feature
{
    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        var settings = Config.GameConfig.LiveOpsLeaderboardEventSettings;
        screens.AddDialog<SongLeaderboardEvent_ClaimRewardsDialog>(
            settings.gachaClaimRewardsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<SongLeaderboardEvent_RewardsDialog>(
            settings.gachaRewardsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        // Unlike the other three, this dialog is registered without a persistence type, so it
        // isn't explicitly tied to DestroyWhenContextDisabled.
        screens.AddDialog<SongLeaderboardEvent_RewardInfoDialog>(settings.rewardInfoDialog);
        screens.AddDialog<SongLeaderboardEvent_BuyGachaTicketsDialog>(
            settings.buyGachaTicketsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}
