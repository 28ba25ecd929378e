using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Tests;

public sealed class FreeSongTests : MenusTest
{
    [Fact]
    public void A_song_of_the_players_choice_is_given_once()
    {
        var client = Session<IMorvicClient>();
        Set(Config.GameConfig.CommonCurrencies.StarsCurrency, 8);
        while (Session<StarMilestonesSystem>().GetFirstClaimableMilestone(8) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root) { uids = [.. Session<UserTransactions>().GetAllSteps().Select(step => step.Uid)] });
        SkipTime(TimeSpan.FromHours(25));
        var other = Menus<VantorFactory>().Instantiate<FreeSongChoice>();
        Assert.NotNull(other.TryShow());
        // Nothing has come of that, and home goes on.
        Assert.Null(other.TryShow());

        var songs = Session<UserBeatmaps>().Songs.Count;
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(IsOpen<FreeSongChoicePromoScreen>);
        var present = Find<FreeSongChoicePromoScreen>();
        PressBack();
        Press(present.Object, "Take");
        Assert.True(IsOpen<FreeSongChoicePromoScreen>());
        present.Object.GetInChildren<FtueSelectSongElement>()!.Get<UIButton>()!.OnTapped();
        Press(present.Object, "Take");
        Press(present.Object, "Take");
        Until(() =>
        {
            GoOn();
            return IsHome();
        });
        Assert.Equal(songs + 1, Session<UserBeatmaps>().Songs.Count);
        Assert.Null(Menus<VantorFactory>().Instantiate<FreeSongChoice>().TryShow());
    }
}
