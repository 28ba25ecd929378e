using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Rules.Songs;
using Kestrine.Rules.Boxes;
using Kestrine.Screens.Menu;

namespace Gallery.Scenes;

/// <summary>What is on today, for a player who has reached the second venue.</summary>
public class Events : Homecoming
{
    DiContainer session = null!;

    public override float Duration => 2;

    protected override void Prepare(DiContainer session)
    {
        this.session = session;
        var client = session.Resolve<IMorvicClient>()!;
        foreach (var song in session.Resolve<UserBeatmaps>()!.Songs.Select(song => song.template!).ToList()) Play(client, song, 0.97);
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(20) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root) { uids = [.. session.Resolve<Kestrine.Rules.Rewards.UserTransactions>()!.GetAllSteps().Select(step => step.Uid)] });
        if (session.Resolve<Kestrine.Rules.Seasons.UserSeasons>()!.ShouldChangeSeasonNow()) client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
    }

    public override void Build()
    {
        base.Build();
        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        var runner = menus.Resolve<ICoroutineRunner>()!;
        runner.StartCoroutine(menus.Resolve<Kestrine.Screens.Events.LiveOpsEventsFrontEnd>()!.UpdateEventStartsAndEnds());
        runner.StartCoroutine(menus.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Events));
    }
}
