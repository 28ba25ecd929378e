using Kestrine.Game.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;

namespace Gallery.Scenes;

/// <summary>The animation that shows how a deluxe song gets into its box.</summary>
public class DeluxeScene : GalleryScene
{
    public override float Duration => 5.4f;

    protected virtual bool IsKnown => true;

    public override void Build()
    {
        var dialog = new PlayerFixture().AddDialog<DeluxeUnlockedStandaloneDialog>("screens/home/deluxe_unlocked_standalone_dialog");
        dialog.Setup(showExplained: IsKnown);
        dialog.Enter();
    }
}

/// <summary>
/// The announcement that deluxe songs are available from now on, with the animation that shows how they get into their box.
/// </summary>
public sealed class DeluxeNews : DeluxeScene
{
    protected override bool IsKnown => false;
}

/// <summary>The collection's deluxe songs, which can still be won, and then all of its songs.</summary>
public sealed class DeluxeToCome : FullCollection
{
    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        var (client, root) = (session.Resolve<IMorvicClient>()!, Config.GameConfig.Root);
        session.Resolve<UserCurrencies>()!.Set(Config.GameConfig.CommonCurrencies.StarsCurrency!, 500, null);
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(500) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(root) { milestone = milestone });
        session.Resolve<DeluxeBeatmaps>()!.Cmd_NewVenueUnlocked();
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(
            root) { uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Select(static step => step.Uid)] });
    }

    public override float Duration => 3;

    protected override (float Time, Action Do)[] Steps =>
    [
        (0.8f, () => Menus.Resolve<EventBus>()!.Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            BeatmapVariantTypeToSet = BeatmapVariantType.Promode,
        })),
        (1.4f, () => Find<SongCollection_SongListFiller>().GetFlowList().GoToEnd()),
        (2.2f, () => Menus.Resolve<SongCollectionFilterController>()!.SetVariantTypeFilter(null)),
        (2.6f, () => Find<SongCollection_SongListFiller>().GetFlowList().GoToEnd()),
    ];
}

/// <summary>The home screen with a deluxe song selected.</summary>
public sealed class DeluxeAtHome : Home
{
    protected override void Prepare(DiContainer session)
    {
        var deluxe = Config.SongConfig.Beatmaps.First(static song => song.GetBeatmapType() == BeatmapVariantType.Promode);
        var client = session.Resolve<IMorvicClient>()!;
        MorvicEnvironment.IsDebug = true;
        client.Execute(new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = CheatType.UnlockSong, longvalue1 = deluxe.id });
        client.Execute(new SetSelectedSong_MorvicAudit(deluxe.Root) { song = deluxe });
    }
}
