using Kestrine.Game.Widgets;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Totaliser;

namespace Kestrine.Screens.Tests;

/// <summary>
/// Screens are reused. After a player has left one in the middle of an animation, it must look normal when it opens again.
/// </summary>
public sealed class ReopenedScreenTests : EveryScreen
{
    [Theory]
    [InlineData(typeof(EventsScreen), null)]
    [InlineData(typeof(ShopScreen), null)]
    [InlineData(typeof(SeasonPurchasePremiumPassDialog), null)]
    [InlineData(typeof(SettingsDialog), "Player")]
    [InlineData(typeof(SongLeaderboardEvent_ClaimRewardsDialog), "Spin")]
    [InlineData(typeof(TotaliserEvent_MainDialog), "Press")]
    public void A_screen_that_was_left_at_once_shows_no_unfinished_animations_when_it_reopens(Type screen, string? button)
    {
        Open(screen);
        if (button != null) Press(OpenScreens.Last(screen.IsInstanceOfType).Object, button);
        AssertComesBackAtRest(screen);
    }

    [Fact]
    public void The_dialog_of_a_new_venue_shows_no_unfinished_animations_when_it_reopens()
    {
        Menus<ScreenManager>().RequestDialog<StarMilestoneVenueInfoDialog>(
            static dialog => dialog.Setup(Config.GameConfig.Venues[2], isNew: true));
        Until(IsOpen<StarMilestoneVenueInfoDialog>);
        AssertComesBackAtRest(typeof(StarMilestoneVenueInfoDialog));
    }

    [Fact]
    public void A_badge_without_colours_does_not_keep_the_colours_of_the_previous_badge()
    {
        var badge = Make<BadgeElement>("""<BadgeElement badgeTints1="#." badgeTints2="#."/><Image/>""");
        badge.Setup(Config.GameConfig.Badges[1]);
        Assert.NotEqual(Color.White, badge.Get<Image>()!.Color);
        badge.Setup(new(Config.GameConfig.Root) { BadgeNumber = 7 });
        Assert.Equal(Color.White, badge.Get<Image>()!.Color);
    }

    [Fact]
    public void A_tour_without_a_colour_uses_the_colour_of_the_template()
    {
        Config.GameConfig.LiveOpsTotaliserEventSettings.defaultTileRimColour = 0;
        var info = Make<TotaliserEvent_InfoElement>("""<TotaliserEvent_InfoElement tileColorTint="#."/><Image color="#6CF5C2"/>""");
        var authored = info.Get<Image>()!.Color;
        info.Setup(new LiveOpsTotaliserEventTemplate(Config.GameConfig.Root) { tileRimColour = 0x2040C0FF });
        Assert.NotEqual(authored, info.Get<Image>()!.Color);
        info.Setup(new LiveOpsTotaliserEventTemplate(Config.GameConfig.Root));
        Assert.Equal(authored, info.Get<Image>()!.Color);
    }

    T Make<T>(string components) where T : Component => Menus<VantorFactory>().InstantiateFromPrefab<T>(
        Template.Parse("part", $"""<Template id="part" size="10 10">{components}</Template>""").Original, Find<PlaySongScreen>().Object)!;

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
