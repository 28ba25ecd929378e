using Kestrine.Game.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Events;
using Kestrine.Workshop.Overlay;
using Vantor;

namespace Kestrine.Workshop.Tests;

/// <summary>The overlay on a weekend during a season and a tour.</summary>
public sealed class EventPanelTests : ToolsTest
{
    public EventPanelTests() : base(new DateTime(2026, 12, 26, 9, 0, 0, DateTimeKind.Utc))
    {
        var client = Session<IMorvicClient>();
        foreach (var beatmap in Config.SongConfig.Beatmaps.Where(beatmap => !beatmap.IsTutorial()
            && !Session<UserBeatmaps>().IsOwned(beatmap)).Take(8))
            Session<UserBeatmaps>().SubCmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, null, null);
        Set(Config.GameConfig.CommonCurrencies.StarsCurrency, StarsOf("rooftop"));
        while (Session<StarMilestonesSystem>().GetFirstClaimableMilestone(StarsOf("rooftop")) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
        {
            uids = [.. Session<UserTransactions>().GetAllSteps().Select(static step => step.Uid)],
        });
        client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        Menus<ICoroutineRunner>().StartCoroutine(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        Until(() => Tour != null && Overlay is { State: ScreenState.Active });
        Overlay!.Widget.HideVisuals(false);
        Frames(2);
        Overlay.Object.Find("Panels/Tabs/Events")!.Get<Screens.Menu.MenuTabButton>()!.IsOn = true;
        Frames(2);
    }

    static QAOverlayDialog? Overlay => SceneObject.FindAll<QAOverlayDialog>().FirstOrDefault();
    LiveOpsTotaliserEvent? Tour => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>();

    static void Press(string label)
    {
        Overlay!.Object.Find("Panels/Page/EventsPage")!.GetAllInChildren<TamberText>().First(text => text.Text.StartsWith(label))
            .Object.GetInParents<UIButton>()!.OnTapped();
        Frames(2);
    }

    [Fact]
    public void Cheats_can_complete_levels_of_seasons_and_events_and_claim_their_rewards()
    {
        var seasons = Session<UserSeasons>();
        var level = seasons.LevelIndex;
        Press("Reach this level");
        Assert.Equal(level + 1, seasons.LevelIndex);
        Assert.NotEmpty(seasons.GetAllClaimableRewards());
        Press("Claim all of the season");
        Assert.Empty(seasons.GetAllClaimableRewards());

        Overlay!.Widget.HideVisuals(false);
        Frames(2);
        Press("Next LVL");
        Assert.Single(Tour!.GetClaimableRewards());
        Press("Clear Songs");
        Assert.Equal(0, Tour.NumPlayableBeatmaps);
        Press("Claim All Rewards");
        Until(() => Tour.GetClaimableRewards().Count == 0);
    }
}
