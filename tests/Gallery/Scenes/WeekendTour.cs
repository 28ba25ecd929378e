/*
 * Plays through a tour event in the running menus: its panel, dialogs, songs, rewards and what
 * comes before and after it. Most scenes set the clock before the inherited Build or Prepare,
 * because the schedule is read by date. Their Update then works through a table of timed steps,
 * with done as the index of the next one. Menus and Tour look up the current session at each
 * access, and FinishSong reports a finished song to the client without playing it. Scenes that
 * derive from WeekendTour and override Update don't call the base version, so its steps don't run
 * in them.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Totaliser;

namespace Gallery.Scenes;

/// <summary>A weekend's tour: its panel in the events tab, its dialog, and the points that a play brings.</summary>
public class WeekendTour : Events
{
    /// <summary>
    /// Index of the next step in Update. It is private, so derived scenes with their own steps
    /// count in a field of their own.
    /// </summary>
    int done;

    public override float Duration => 14;
    /// <summary>
    /// A language code, or null to leave the language as it is.
    /// </summary>
    protected virtual string? Language => null;
    /// <summary>
    /// Looked up anew at each access, so it follows the current session. It can only be used once
    /// the session and its frontend context exist.
    /// </summary>
    internal static DiContainer Menus => SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;
    internal static LiveOpsTotaliserEvent Tour => Menus.Resolve<UserLiveOpsEvents>()!.FindAnyTyped<LiveOpsTotaliserEvent>()!;

    public override void Build()
    {
        // A Saturday, set before the menus are built so that they find a tour that is running.
        Time.UtcNow = new(2026, 12, 26, 12, 0, 0, DateTimeKind.Utc);
        base.Build();
        if (Language == null) return;
        // Text and font need the same language. The menus exist by now, so the change is announced
        // afterwards for them to take it up.
        Lang.Language = Vantor.Text.Font.Language = Language;
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
    }

    /// <summary>
    /// Runs at most one step per call, as soon as its time has passed, so the steps must be in
    /// rising order. The table is built again in each call, but a lambda looks up its objects only
    /// when it runs: at 4 seconds, Dialog finds what the step at 2 opened.
    /// </summary>
    public override void Update(float time)
    {
        (float Time, Action Do)[] steps =
        [
            (0.8f, () => SceneObject.FindAll<TotaliserEvent_ListElement>()[0].Object.GetInParents<ScrollView>(
                true)!.NormalizedPosition = Vector2.Zero),
            (2, () => Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialog(Tour, MainMenuState.Events)),
            (4, () => Dialog.Close()),
            (5, PlayASong),
        ];
        // The index moves on before Do is called, so a step that throws isn't tried again.
        if (done < steps.Length && time > steps[done].Time) steps[done++].Do();
    }

    /// <summary>
    /// Fails if no such dialog exists, so it belongs after the step that shows one.
    /// </summary>
    static TotaliserEvent_MainDialog Dialog => SceneObject.FindAll<TotaliserEvent_MainDialog>()[0];

    /// <summary>
    /// The points must be booked first, since the reward flow shows what this song brought.
    /// </summary>
    static void PlayASong()
    {
        var song = Tour.GetPlayableBeatmapAtIndex(1)!;
        FinishSong(song, 230);
        Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialogRewardFlow(Tour, song);
    }

    /// <summary>
    /// Reports a song as started and finished by sending the three commands in the order of a real
    /// play: intro, start, end. Only the points vary; the score is fixed. The start and the end
    /// both name the tour's template, which ties the play to the event.
    /// </summary>
    internal static void FinishSong(BeatmapTemplate song, int points)
    {
        var client = Menus.Resolve<IMorvicClient>()!;
        client.Execute(new RhythmGameIntro_MorvicAudit(song.Root) { song = song });
        client.Execute(
            new RhythmGameStarted_MorvicAudit(song.Root) { song = song, uniqueId = "tour", associatedLiveOpsEvent = Tour.Template });
        // The count of the one score type is the number of the song's interactions, as if each of
        // them had been hit with that grade.
        client.Execute(new RhythmGameEnded_MorvicAudit(song.Root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = Tour.Template,
            eventPoints = points, score = new(song.Root) { normalizedScore = 0.97, absoluteScore = 97_000 },
            scoreTypeCounts = [new(
                song.Root) { scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length }],
        });
    }
}

public sealed class WeekendTourGerman : WeekendTour
{
    protected override string? Language => "de";
}

/// <summary>A song of the tour, from its first notes to the results, and then the tour's dialog.</summary>
public sealed class TourSong : WeekendTour
{
    Bot bot = null!;
    int done;

    public override float Duration => 35;

    /// <summary>
    /// The last active slot is taken, so the session must have at least one.
    /// </summary>
    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        // Empties a slot for the box that the song brings.
        session.Resolve<UserCampaignGachaBoxSlots>()!.Cmd_ResetSlot(session.Resolve<CampaignGachaBoxesSystem>()!.GetActiveSlots()[^1]);
    }

    public override void Build()
    {
        base.Build();
        // The tour may not be there right after the menus are built, and the song shouldn't start
        // while they are locked.
        Await(() => Tour != null && !Menus.Resolve<InteractionLocker>()!.Locked);
        Menus.Resolve<Kestrine.Screens.Events.LiveOpsEventsFrontEnd>()!.StartRhythmGameForEvent(
            Tour, Tour.GetPlayableBeatmapAtIndex(1)!, fromHomeScreen: false);
        // Set by the first state change of the game controller. Only after it is the current scene
        // context taken as the game's own, from which the bot gets its container.
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        bot = new(DiSceneContext.Current!.Container);
    }

    public override void Update(float time)
    {
        // The bot plays until the first step has run, shortly after 14 seconds; from then on the
        // song is skipped to its end.
        if (done == 0) bot.Play();
        (float Time, Action Do)[] steps = [(14, bot.Controller.SkipToEndOfSong), (18, CountForSeason), (23, () => Press("MorePoints")),
            (26, () => Press("Continue"))];
        if (done < steps.Length && time > steps[done].Time) steps[done++].Do();
    }

    /// <summary>Adds points for the season, as after a song that was played well.</summary>
    static void CountForSeason()
    {
        // The points are collected in a transaction, and Complete must come last to close it.
        var transaction = Menus.Resolve<IRewardSystem>()!.CreateTransaction(RewardSource.SongEnd);
        Menus.Resolve<Season_SeasonCmds>()!.RewardPoints(60, transaction);
        transaction.Complete();
    }

    /// <summary>
    /// Presses a button of the results screen, if it exists: some buttons only appear after a play that earned something.
    /// </summary>
    static void Press(string name)
    {
        // The results screen itself must exist, or the index fails; only the button may be
        // missing.
        var button = SceneObject.FindAll<Kestrine.Screens.Results.SongResultsScreen>()[0].GetAllInChildren<UIButton>()
            .FirstOrDefault(button => button.Object.Name == name);
        if (button) button.OnTapped();
    }
}

/// <summary>The home screen during a tour, with a song of the tour selected, and points that the player hasn't seen yet.</summary>
public sealed class TourAtHome : WeekendTour
{
    int done;

    public override float Duration => 8;

    /// <summary>
    /// The points and the chosen song come before the switch to the main tab, so the home screen
    /// opens with both in place.
    /// </summary>
    public override void Update(float time)
    {
        (float Time, Action Do)[] steps =
        [
            (1, () => FinishSong(Tour.GetPlayableBeatmapAtIndex(0)!, 130)),
            (2, () => Menus.Resolve<Kestrine.Screens.Home.PlaySongScreenController>()!.SetSong(
                Tour.GetPlayableBeatmapAtIndex(0)!, SongSelectSourceType.LiveEvent, playAudio: false)),
            (2.2f, () => Menus.Resolve<ICoroutineRunner>()!.StartCoroutine(
                Menus.Resolve<Kestrine.Screens.Menu.MainMenuController>()!.StartFlow(Kestrine.Screens.Menu.MainMenuModel.Tab.Main))),
        ];
        if (done < steps.Length && time > steps[done].Time) steps[done++].Do();
    }
}

/// <summary>All dialogs of a tour.</summary>
public sealed class TourDialogs : EventDialogs
{
    public override void Build()
    {
        Time.UtcNow = new(2026, 12, 26, 12, 0, 0, DateTimeKind.Utc);
        base.Build();
    }

    /// <summary>
    /// The list is made together with the scene, before any session exists. That works because each
    /// lambda asks for Menus and Tour only when its dialog is shown.
    /// </summary>
    protected override Action[] Dialogs { get; } =
    [
        static () => WeekendTour.Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialog(WeekendTour.Tour, MainMenuState.Events),
        static () => Show<TotaliserEvent_InfoDialog>(static dialog => dialog.Setup(WeekendTour.Tour)),
        static () =>
            Show<TotaliserEvent_SwapSongDialog>(
                static dialog => dialog.Setup(WeekendTour.Tour, WeekendTour.Tour.GetPlayableBeatmapAtIndex(0)!, static () => { })),
        static () => Show<TotaliserEvent_RefreshSongsConfirmationDlg>(static dialog => dialog.Setup(WeekendTour.Tour, static () => { })),
        static () => Show<TotaliserEvent_BoostBundleDialog>(static dialog => dialog.Setup(WeekendTour.Tour.Template)),
        static () => Show<TotaliserEvent_EndedDialog>(static dialog => dialog.Setup(WeekendTour.Tour, null)),
    ];

    /// <summary>
    /// Gives the tour 260 points, so that the dialogs have some progress to show.
    /// </summary>
    protected override void Start() => WeekendTour.FinishSong(WeekendTour.Tour.GetPlayableBeatmapAtIndex(0)!, 260);
}

/// <summary>The end of a tour: the player takes all rewards one after another, until none is left.</summary>
public sealed class TourDone : WeekendTour
{
    int done;

    public override float Duration => 24;

    /// <summary>
    /// Two timed steps earn the points and open the rewards. From 7 seconds on, the scene looks at
    /// what is on the screen instead: an open box comes first, then the dialog's next reward, and
    /// when none is left the dialog closes.
    /// </summary>
    public override void Update(float time)
    {
        (float Time, Action Do)[] steps =
        [
            (1, () => FinishSong(Tour.GetPlayableBeatmapAtIndex(0)!, 1100)),
            (1.2f, () =>
                Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialogRewardFlow(Tour, Tour.GetPlayableBeatmapAtIndex(0))),
        ];
        if (done < steps.Length && time > steps[done].Time) steps[done++].Do();
        if (time < 7) return;
        if (SceneObject.FindAll<Kestrine.Screens.Boxes.OpenCaseFlow>()
            .FirstOrDefault(static flow => flow.State == ScreenState.Active) is { } box)
        {
            // True only in the first 0.02 of each second, as at 8.01 but not at 8.5, so the
            // buttons are tapped about once a second and animations have time between.
            if (time % 1 < 0.02f) foreach (var button in box.Object.GetAllInChildren<UIButton>()) button.OnTapped();
        }
        else if (SceneObject.FindAll<TotaliserEvent_MainDialog>().FirstOrDefault() is { State: ScreenState.Active } dialog
            && time % 1 < 0.02f)
        {
            // Takes the first reward that can be claimed and taps the first button of the element
            // with the same index. Claiming shortens the list, so the next pulse finds the next
            // reward.
            if (Tour.GetClaimableRewards() is [var next, ..])
                dialog.GetAllInChildren<TotaliserRewardElement>()
                    .First(step => step.RewardIndex == next).Object.GetAllInChildren<UIButton>()[0].OnTapped();
            else if (time > 19)
            {
                dialog.Close();
                Menus.Resolve<ICoroutineRunner>()!.StartCoroutine(ComeBack());
            }
        }
        // Repeated in each frame, because ComeBack opens the events tab again; without a panel
        // nothing happens.
        if (SceneObject.FindAll<TotaliserEvent_ListElement>() is [var panel, ..])
            panel.Object.GetInParents<ScrollView>(true)!.NormalizedPosition = Vector2.Zero;
    }

    /// <summary>
    /// Leaves for the main tab and returns to the events, each flow finishing before the next
    /// starts, so the tab is entered afresh after the last reward.
    /// </summary>
    static System.Collections.IEnumerator ComeBack()
    {
        var menu = Menus.Resolve<Kestrine.Screens.Menu.MainMenuController>()!;
        yield return menu.StartFlow(Kestrine.Screens.Menu.MainMenuModel.Tab.Main);
        yield return menu.StartFlow(Kestrine.Screens.Menu.MainMenuModel.Tab.Events);
    }
}

/// <summary>A tour of a player who has won all songs. Its last reward is a gift instead of a song.</summary>
public sealed class TourWithoutSongs : WeekendTour
{
    /// <summary>
    /// Set once the song has been finished, so that Update does its work a single time.
    /// </summary>
    bool isNear;

    public override float Duration => 6;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        // ToList takes the songs down first, because unlocking one changes the set of unowned
        // songs that is being read.
        foreach (var song in session.Resolve<CampaignSongsSystem>()!.GetUnownedBeatmapsInUserCampaignEnumerable().ToList())
            session.Resolve<UserBeatmaps>()!.SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
    }

    public override void Update(float time)
    {
        if (isNear || time < 1) return;
        isNear = true;
        FinishSong(Tour.GetPlayableBeatmapAtIndex(0)!, 760);
        Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialogRewardFlow(Tour, Tour.GetPlayableBeatmapAtIndex(0));
    }
}

/// <summary>The events tab on a Thursday, where the next tour is announced.</summary>
public sealed class TourAhead : Events
{
    public override float Duration => 3;

    public override void Build()
    {
        // Set before the menus are built, so that they see the day on which the tour is still to
        // come.
        Time.UtcNow = new(2026, 12, 24, 12, 0, 0, DateTimeKind.Utc);
        base.Build();
    }

    public override void Update(float time)
    {
        // The announcement may not be there in the first frames, so each frame looks for it and
        // scrolls when it is found.
        if (SceneObject.FindAll<TotaliserEventComingSoonElement>() is [var ahead, ..])
            ahead.Object.GetInParents<ScrollView>(true)!.NormalizedPosition = Vector2.Zero;
    }
}

/// <summary>The player earned a tour's rewards on Saturday, and gets them when they start the game again on Monday.</summary>
public sealed class TourMissed : Events
{
    public override float Duration => 5;

    /// <summary>
    /// Plays the Saturday inside the preparation of a Monday session. The order matters: the clock
    /// is set, the scheduled tour is started, its songs are played and points added, and only then
    /// does the clock move on.
    /// </summary>
    protected override void Prepare(DiContainer session)
    {
        Time.UtcNow = new(2026, 12, 26, 12, 0, 0, DateTimeKind.Utc);
        base.Prepare(session);
        var client = session.Resolve<IMorvicClient>()!;
        // Fails if the schedule holds no tour at the set time.
        var template = session.Resolve<LiveOpsEventSchedules>()!.CalculateGamesAtTime(Time.UtcNow).Select(static run => run.Game)
            .OfType<LiveOpsTotaliserEventTemplate>().First();
        client.Execute(new LiveOpsEvent_Start_MorvicAudit(template.Root) { eventToStart = template });
        var tour = session.Resolve<UserLiveOpsEvents>()!.FindAnyTyped<LiveOpsTotaliserEvent>()!;
        foreach (var song in tour.GetPlayableBeatmaps().ToList()) Play(client, song, 0.97, template);
        session.Resolve<UserCurrencies>()!.Increase(tour.PointsCurrency!, 300, null);
        // Marks all transaction steps so far as seen, so that they don't count as news when the
        // game starts.
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(
            template.Root) { uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Select(step => step.Uid)] });
        // Comes last, so that everything above happened while the tour was running.
        Time.UtcNow = Time.UtcNow.AddDays(2);
    }
}
