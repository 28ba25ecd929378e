using Kestrine.Screens.Events;
using Kestrine.Screens.Journey;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Totaliser;
using Vantor;

namespace Kestrine.Screens.Tests;

/// <summary>Screens are kept. One that was left in the middle of something shows nothing of it when it comes again.</summary>
public sealed class SecondVisitTests : EveryScreen
{
    [Theory]
    [InlineData(typeof(EventsScreen), null)]
    [InlineData(typeof(ShopScreen), null)]
    [InlineData(typeof(SeasonPurchasePremiumPassDialog), null)]
    [InlineData(typeof(SettingsDialog), "Player")]
    [InlineData(typeof(SongLeaderboardEvent_ClaimRewardsDialog), "Spin")]
    [InlineData(typeof(TotaliserEvent_MainDialog), "Press")]
    public void After_leaving_at_once(Type screen, string? button)
    {
        Open(screen);
        if (button != null) Press(OpenScreens.Last(screen.IsInstanceOfType).Object, button);
        AssertComesBackAtRest(screen);
    }

    [Fact]
    public void After_a_new_venue_that_had_not_landed_yet()
    {
        Menus<ScreenManager>().RequestDialog<StarMilestoneVenueInfoDialog>(
            static dialog => dialog.Setup(Config.GameConfig.Venues[2], isNew: true));
        Until(IsOpen<StarMilestoneVenueInfoDialog>);
        AssertComesBackAtRest(typeof(StarMilestoneVenueInfoDialog));
    }

    void AssertComesBackAtRest(Type screen)
    {
        ComeHome();
        Open(screen);
        Frames(60);
        var shown = OpenScreens.Last(screen.IsInstanceOfType).Object;
        Assert.Empty(shown.GetAllInChildren<FlowMotion>()
            .Where(static motion => !motion.IsPlaying && motion.Time > 0 && motion.Sequence is { IsComplete: false })
            .Select(static motion => $"{motion.Name} stands at {motion.Time} of {motion.Duration} s"));
        Assert.Empty(shown.GetAllInChildren<RewardDetailsPopup>());
    }
}
