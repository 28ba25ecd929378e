/*
 * Brings a player to the point where events are open, and shows the Events tab in several
 * situations. Events.Prepare unlocks and plays songs, claims milestones and keeps the session in a
 * field, and Build then starts the coroutines that update the events and open the tab. The derived
 * scenes inherit this and act in Update according to the time. Since Update is called again and
 * again, they keep a counter or a flag so that a tap or a change of data isn't repeated.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Songs;
using Kestrine.Rules.Boxes;
using Kestrine.Screens.Menu;

namespace Gallery.Scenes;

/// <summary>The tab with today's events, for a player who has reached the second venue.</summary>
public class Events : Homecoming
{
    protected DiContainer session = null!;

    public override float Duration => 2;

    protected override void Prepare(DiContainer session)
    {
        this.session = session;
        var (client, userBeatmaps) = (session.Resolve<IMorvicClient>()!, session.Resolve<UserBeatmaps>()!);
        // The query is evaluated while the loop runs, so IsOwned already takes the earlier unlocks
        // into account. It stops after four beatmaps, or sooner if no more qualify.
        foreach (var beatmap in Config.SongConfig.Beatmaps.Where(beatmap => !beatmap.IsTutorial()
            && !userBeatmaps.IsOwned(beatmap)).Take(4))
            userBeatmaps.SubCmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, null, null);
        // ToList takes a snapshot, so the commands that Play runs can't disturb the enumeration of
        // the player's songs.
        foreach (var song in userBeatmaps.Songs.Select(song => song.template!).ToList()) Play(client, song, 0.97);
        // Asks for the first claimable milestone again after each claim, and ends when there is
        // none left for 20 stars. This relies on a claim making its milestone no longer claimable.
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(20) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        // Comes after the claims, so that the steps which they add to the transactions are marked
        // as seen too.
        client.Execute(
            new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
            {
                uids = [.. session.Resolve<Kestrine.Rules.Rewards.UserTransactions>()!.GetAllSteps().Select(step => step.Uid)],
            });
        if (session.Resolve<Kestrine.Rules.Seasons.UserSeasons>()!.ShouldChangeSeasonNow())
            client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
    }

    public override void Build()
    {
        // Has to come first: the lines below need the session that Prepare stores, and the menus'
        // container, which exists only once the frontend is there.
        base.Build();
        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        var runner = menus.Resolve<ICoroutineRunner>()!;
        runner.StartCoroutine(menus.Resolve<Kestrine.Screens.Events.LiveOpsEventsFrontEnd>()!.UpdateEventStartsAndEnds());
        runner.StartCoroutine(menus.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Events));
    }
}

/// <summary>
/// The menu bar while events are running. The scene opens one tab after another, since a tab shows its notices only while it is closed.
/// </summary>
public sealed class MenuBar : Events
{
    static readonly MainMenuModel.Tab[] Way = [MainMenuModel.Tab.Shop, MainMenuModel.Tab.Customisations, MainMenuModel.Tab.Social];

    int done;

    public override float Duration => 3;

    public override void Update(float time)
    {
        // Opens the tabs after 0.6, 1.6 and 2.6 seconds. The counter moves on even if a tab isn't
        // found, so a missing tab is skipped rather than tried again. The check of the length
        // comes first and keeps the index in range after the last tab.
        if (done < Way.Length && time > done + 0.6f && SceneObject.FindAll<MainMenu>()[0].FindTab(Way[done++]) is { } next)
            next.IsOn = true;
    }
}

/// <summary>The player buys a box of songs in a showdown's offer. The songs that they win light up in the offer's list.</summary>
public sealed class ShowdownBox : Events
{
    /// <summary>
    /// The number of steps taken: 1 once the offer has been requested, 2 once its button has been
    /// tapped, and higher while the box is being opened.
    /// </summary>
    int done;

    public override float Duration => 20;

    public override void Update(float time)
    {
        if (done == 0 && time > 1.5f)
        {
            done = 1;
            var showdown = session.Resolve<Kestrine.Rules.LiveOps.UserLiveOpsEvents>()!
                .FindAnyTyped<Kestrine.Rules.LiveOps.LiveOpsLeaderboardEvent>()!;
            session.Resolve<ScreenManager>()!.RequestScreen<Kestrine.Screens.Shop.ShopItemDetailsDialog>(dialog =>
            {
                dialog!.Setup(session.Resolve<Kestrine.Rules.Shop.LeaderboardEventBundleBoxSystem>()!.GetBundleShopItem(showdown.Template));
                dialog.Enter();
            });
        }
        // Step 1 is due at 3 seconds, step 2 at 5, step 3 at 7, and so on every two seconds.
        if (done == 0 || time < done * 2 + 1) return;
        var offer = SceneObject.FindAll<Kestrine.Screens.Shop.ShopItemDetailsDialog>().FirstOrDefault();
        // Returns without counting, so the purchase is tried again on the next call until the
        // offer is active. This also guarantees that the offer isn't null below.
        if (done == 1 && offer is not { State: ScreenState.Active }) return;
        done++;
        // The counter has already been raised, so 2 stands for the purchase itself.
        if (done == 2) offer!.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Buy").OnTapped();
        // Goes through the dialog that opens the box and shows its songs.
        else foreach (var flow in SceneObject.FindAll<Kestrine.Screens.Boxes.OpenCaseFlow>())
            foreach (var button in flow.Object.GetAllInChildren<UIButton>()) button.OnTapped();
    }
}

/// <summary>The events tab in German. Its daily shuffle first has regular songs, and then deluxe ones.</summary>
public sealed class EventsInGerman : Events
{
    bool isSwapped;

    public override float Duration => 4;

    public override void Build()
    {
        base.Build();
        Lang.Language = Vantor.Text.Font.Language = "de";
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
    }

    public override void Update(float time)
    {
        if (SceneObject.FindAll<Kestrine.Screens.Events.SongShuffleEventElement>().FirstOrDefault() is not { } panel || !panel) return;
        // Set on every call, so the view can't drift. It is at zero from 1.6 to 2.9, a span that
        // includes the swap of the songs after 2, and at the other end of the vertical axis before
        // and afterwards.
        panel.Object.GetInParents<ScrollView>(true)!.NormalizedPosition = time is > 1.6f and < 2.9f ? Vector2.Zero : Vector2.UnitY;
        var shuffle = (Kestrine.Rules.LiveOps.LiveOpsSongShuffleEvent)panel.BaseEvent;
        if (time > 2 && !isSwapped)
        {
            isSwapped = true;
            shuffle.Data.pickedBeatmaps =
                [.. Config.SongConfig.Beatmaps.Where(beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Promode).Take(3)];
            // The panel takes over the new songs before its button "Turn" is tapped.
            panel.Refresh();
            panel.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Turn").OnTapped();
        }
        // From 3 seconds on, marks all choices as completed with 120 points. A shuffle that can't
        // be played any more is left alone.
        if (time < 3 || !shuffle.CanPlayMore()) return;
        (shuffle.Data.completedBeatmaps, shuffle.Data.pointsEarned) = ([.. shuffle.SongChoices], 120);
        panel.Refresh();
    }
}

/// <summary>A song of the daily shuffle begins. Its intro shows the reward for each medal.</summary>
public sealed class ShuffleSongBegins : Events
{
    bool isStarted;

    public override float Duration => 8;

    public override void Update(float time)
    {
        // Leaves the tab 1.5 seconds to appear, since the index below throws if the panel isn't
        // there yet.
        if (isStarted || time < 1.5f) return;
        isStarted = true;
        SceneObject.FindAll<Kestrine.Screens.Events.SongShuffleEventElement>()[0].Object.GetAllInChildren<UIButton>()
            .First(static button => button.Name == "Play").OnTapped();
    }
}
