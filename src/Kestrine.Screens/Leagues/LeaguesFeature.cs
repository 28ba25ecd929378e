using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Profile;

[assembly: Feature<LeaguesFeature>]

namespace Kestrine.Screens.Leagues;

/// <summary>Ranks the player among their rivals, in all songs together and in each song.</summary>
public sealed class LeaguesFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.BindSocial();
        container.Bind<BeatmapLeaderboardScreenController>().And<IBeatmapLeaderboardRows>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<RankBragRooster>();
        container.BindCollection<IMenuTab>().From<LeagueScreenController>();
    }

    public override void AddSessionScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<EmojiSelectorDialog>(templates.EmojiSelectorDialog, ScreenPersistenceType.NeverPersist);

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<LeagueScreen>(templates.LeagueScreen, ScreenLayer.Dialog, 0);
        screens.AddDialog<BeatmapLeaderboardScreen>(templates.BeatmapLeaderboardScreen);
        screens.AddDialog<ScoreToMedalsBreakdownInfoDialog>(
            templates.scoreToMedalThresholdsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<ProfileScreen>(templates.ProfileDialog);
        screens.AddDialog<PublicViewProfileScreen>(templates.ViewProfileDialog);
    }
}
