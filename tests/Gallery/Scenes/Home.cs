/*
 * Puts a new player's session into a chosen state and shows the home screen that results.
 * Home.Build begins the session, calls Prepare, and only then dispatches the event that leads to
 * the main menu, so the screen opens with everything that Prepare has changed. Subclasses mostly
 * override Prepare; those that act later use timed callbacks or Update, with a field that keeps a
 * step from repeating in each frame. The static helpers of Homecoming simulate plays and clear
 * their rewards through the session's client, and other scenes use them too.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Play;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The home screen of a new player.</summary>
public class Home : GalleryScene
{
    public override float Duration => 1;

    /// <summary>Whether the record boxes are already unlocked. Otherwise, the home screen may show how they are unlocked.</summary>
    protected virtual bool HasBoxes => true;

    public override void Build()
    {
        var session = GameStart.Begin();
        // A fixed seed, so that random rewards are the same in every picture.
        session.Resolve<UserRandoms>()!.RandomizeAll(new(1));
        // First throws if no flag has this label, so a renamed flag stops the scene here.
        if (HasBoxes)
            session.Resolve<UserFtueFlags>()!.SetFlag(
                Config.GameConfig.FtueFlags.First(static flag => flag.idLabel == "record-boxes-open"));
        // Runs after the seeding, so that random rewards earned in Prepare are repeatable, and
        // before the main menu opens, so that the home screen starts from the prepared state.
        Prepare(session);
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var canvas = AppContext.Instance.Container.Resolve<GameCanvas>()!;
        var loading = AppContext.Instance.Container.Resolve<LoadingScreenController>()!;
        PlaySongScreen? home = null;
        // Time stands still while the selected song is loaded.
        var time = -1.0;
        // Each poll judges the screen that the previous poll found, and then looks it up again.
        // The first poll therefore fails, since home is still null. A later one succeeds only if
        // the clock has moved since the poll before it: with times 0.2, 0.2 and 0.3, the third is
        // the first that can pass.
        Await(() =>
        {
            var isThere = home && home.State != ScreenState.Inactive && !loading.Covers && time != Time.Now;
            (home, time) = (canvas.TopLayer.Object.GetInChildren<PlaySongScreen>(), Time.Now);
            return isThere;
        });
    }

    /// <summary>
    /// Changes the session before the home screen opens. It must not look for the screen, which
    /// doesn't exist yet.
    /// </summary>
    protected virtual void Prepare(DiContainer session) { }
}

/// <summary>The home screen after a play that brought stars, coins and a medal.</summary>
public class Homecoming : Home
{
    public override float Duration => 4.4f;

    protected override void Prepare(DiContainer session)
    {
        var client = session.Resolve<IMorvicClient>()!;
        // The same song is played twice, at 0.5 and then at 0.97. The steps of the first play are
        // marked as seen in between, so the home screen has only the gains of the second one left
        // to show.
        var song = session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        Play(client, song, 0.5);
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(
            song.Root) { uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Select(step => step.Uid)] });
        Play(client, song, 0.97);
    }

    /// <summary>Plays a song and marks its rewards as seen, so that the home screen doesn't show them.</summary>
    internal static void PlayAndSeeRewards(DiContainer session, BeatmapTemplate song, double score)
    {
        Play(session.Resolve<IMorvicClient>()!, song, score);
        SeeRewards(session, stars: 20);
    }

    /// <summary>
    /// Claims the star milestones that can be claimed with the given number of stars, then marks
    /// all transaction steps as seen. The loop ends only because a claimed milestone is no longer
    /// returned as claimable.
    /// </summary>
    internal static void SeeRewards(DiContainer session, int stars)
    {
        var client = session.Resolve<IMorvicClient>()!;
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(stars) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        // Comes after the claims, so that steps which they add are marked too.
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(
            Config.GameConfig.Root) { uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Select(step => step.Uid)] });
    }

    /// <summary>
    /// Simulates a whole play by executing its three commands in order: intro, start, end. The
    /// score is a fraction of the best possible one. A live event, if given, is attached to both
    /// the start and the end.
    /// </summary>
    internal static void Play(IMorvicClient client, BeatmapTemplate song, double score, BaseLiveOpsEventTemplate? liveOpsEvent = null)
    {
        var root = song.Root;
        client.Execute(new RhythmGameIntro_MorvicAudit(root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(
            root) { song = song, uniqueId = Guid.NewGuid().ToString(), associatedLiveOpsEvent = liveOpsEvent });
        // The absolute score is derived from the fraction and the song's difficulty, so the two
        // always agree.
        client.Execute(new RhythmGameEnded_MorvicAudit(root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = liveOpsEvent,
            score = new(root)
            {
                normalizedScore = score, absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(
                    score, song.GetDifficulty()!, Config.GameConfig),
            }, scoreTypeCounts = [new(root)
            {
                // Counts all of the song's interactions under one score type, whatever the score
                // is: a play at 0.5 reports the same counts as one at 0.97.
                scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length,
            }],
        });
    }
}

/// <summary>The home screen after a play that leads to the next venue. The scene closes all dialogs that follow.</summary>
public sealed class NewVenue : Homecoming
{
    /// <summary>
    /// The last whole second in which dialogs were tapped. It starts at 0, so nothing is tapped
    /// during the first second.
    /// </summary>
    int tapped;

    public override float Duration => 11;

    protected override void Prepare(DiContainer session)
    {
        var (client, userBeatmaps, userTransactions) =
            (session.Resolve<IMorvicClient>()!, session.Resolve<UserBeatmaps>()!, session.Resolve<UserTransactions>()!);
        // The query runs while songs are being unlocked. That works because it walks through the
        // config's songs and not through the player's list, which grows.
        foreach (var beatmap in Config.SongConfig.Beatmaps.Where(beatmap => !beatmap.IsTutorial()
            && !userBeatmaps.IsOwned(beatmap)).Take(4))
            userBeatmaps.SubCmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, null, null);
        // Copied into a list of its own, because plays can add songs to the player's. Reversed, so
        // that the player's first song is played last.
        var songs = userBeatmaps.Songs.Take(4).Select(song => song.template!).Reverse().ToList();
        foreach (var song in songs)
        {
            Play(client, song, 0.97);
            while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(20) is { } milestone)
                client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
            // The steps of the last song stay unseen, so that the home screen has them to show.
            if (song != songs[^1])
                client.Execute(new MarkTransactionStepSeen_MorvicAudit(
                    song.Root) { uids = [.. userTransactions.GetAllSteps().Select(step => step.Uid)] });
        }
    }

    public override void Update(float time)
    {
        // Acts once per second: at 1.0 the dialogs are tapped, until 1.99 nothing happens, and at
        // 2.0 those open by then get their turn.
        if ((int)time == tapped) return;
        tapped = (int)time;
        // Taps the last button of each dialog that can close. The list pattern skips dialogs
        // without buttons.
        foreach (var dialog in SceneObject.FindAll<UIDialog>())
            if (dialog.CanClose() && dialog.GetAllInChildren<UIButton>() is [.., var last]) last.OnTapped();
    }
}

/// <summary>A song that was won on another screen falls onto the cover of the home screen.</summary>
public sealed class SongWon : Home
{
    public override float Duration => 1.4f;

    PlaySongScreenController controller = null!;
    BeatmapTemplate won = null!;

    protected override void Prepare(DiContainer session)
    {
        var userBeatmaps = session.Resolve<UserBeatmaps>()!;
        // Compares the songs and not just the beatmaps, so that another version of the player's
        // first song isn't chosen.
        won = Config.SongConfig.Beatmaps.First(beatmap => !beatmap.IsTutorial() && !userBeatmaps.IsOwned(beatmap)
            && beatmap.Song != userBeatmaps.Songs[0].template!.Song);
        userBeatmaps.SubCmd_UnlockSong(won, BeatmapRewardSource.VinylRecordBox, null, null);
    }

    public override void Build()
    {
        // Calls Prepare, which sets the won song. The controller can be resolved only afterwards,
        // when the frontend context exists.
        base.Build();
        controller =
            SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<PlaySongScreenController>()!;
        // The screen's own animation has to end before the won song is dropped onto it.
        Await(() => !controller.IsActiveAndAnimating);
        controller.TriggerPlaySongScreenCollectedAnimation(won);
    }
}

/// <summary>The home screen with a title that hardly fits, in English, German, Japanese and Arabic.</summary>
public sealed class HomeInLanguages : Home
{
    static readonly string[] languages = ["en", "de", "ja", "ar"];
    /// <summary>
    /// Starts at -1, which is no index, so that the first update already sets a language.
    /// </summary>
    int shown = -1;

    public override float Duration => languages.Length - 1;

    protected override void Prepare(DiContainer session)
    {
        // Edits the title's translations themselves: each keeps its key and gets the same English
        // ending, whatever its language.
        var title = session.Resolve<UserBeatmaps>()!.Songs[0].template!.Song!.SongTitleLoc!;
        title.translations = [.. title.translations.Select(text => new Kestrine.Model.Languages.LangStrings(
            title.Root) { key = text.key, value = text.value + " (The Long Way Home Through the Rain)" })];
    }

    public override void Update(float time)
    {
        // The tenth of a second absorbs small timing errors: a last frame at 2.98 still gives
        // (int)3.08 = 3, the index of Arabic.
        if ((int)(time + 0.1f) == shown) return;
        shown = (int)(time + 0.1f);
        Lang.Language = Vantor.Text.Font.Language = languages[shown];
        // Texts that are already on the screen need this event to learn of the new language.
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
    }
}

/// <summary>
/// The choice between a song's regular and deluxe versions. At first, the deluxe one isn't won yet; then it is owned and selected.
/// </summary>
public sealed class SongTypes : Home
{
    DiContainer session = null!;
    BeatmapTemplate song = null!;
    int done;

    public override float Duration => 3;

    protected override void Prepare(DiContainer session)
    {
        this.session = session;
        song = Config.SongConfig.Beatmaps.First(static beatmap => beatmap.idLabel == "moon_key-hard");
        session.Resolve<UserBeatmaps>()!.SubCmd_UnlockSong(song, BeatmapRewardSource.VinylRecordBox, null, null);
        // Selects the song in advance, so that the home screen opens with it.
        session.Resolve<IMorvicClient>()!.Execute(new SetSelectedSong_MorvicAudit(song.Root) { song = song });
    }

    /// <summary>
    /// Runs three steps in order, at most one per update: open the choice, win the deluxe version,
    /// select it. An update in which no step is due returns before the counter rises.
    /// </summary>
    public override void Update(float time)
    {
        if (done == 0 && time > 0.8f)
            SceneObject.FindAll<PlaySongScreen>()[0].Object.Find("Song/Words/Kind/Type")!.Get<UIButton>()!.OnTapped();
        else if (done == 1 && time > 1.8f)
        {
            session.Resolve<UserBeatmaps>()!.SubCmd_UnlockSong(
                session.Resolve<DeluxeBeatmaps>()!.GetDeluxeVersion(song), BeatmapRewardSource.VinylRecordBox, null, null);
            // The choice is already open, so it is set up again to reflect the new ownership.
            SceneObject.FindAll<PlaySongScreenSongTypeSelect>()[0].Setup();
        }
        else if (done == 2 && time > 2.2f) SceneObject.FindAll<SongTypeSelectElement>()[1].Get<UIButton>()!.OnTapped();
        else return;
        done++;
    }
}

/// <summary>The dialog that explains deluxe songs and how to win them.</summary>
public sealed class DeluxeExplained : Home
{
    /// <summary>
    /// The container is looked up inside the callback, because the constructor runs before Build
    /// has begun a session.
    /// </summary>
    public DeluxeExplained() => At(0.2f, static () =>
        AppContext.Instance.Container.Resolve<ScreenManager>()!
            .RequestDialog<HowToGetDeluxeBeatmapsDialog>(static dialog => dialog.Setup()));
}

/// <summary>A gift to the player, who chooses one of several songs.</summary>
public sealed class FreeSong : Home
{
    int done;

    public override float Duration => 7;

    protected override void Prepare(DiContainer session)
    {
        var currencies = session.Resolve<UserCurrencies>()!;
        // Grants the stars directly, without plays. The milestones they reach are then claimed and
        // marked as seen, so that they don't compete with the gift.
        var stars = StarsOf("milestone-2");
        currencies.Set(currencies.StarCurrencyDefinition!, stars, null);
        var client = session.Resolve<IMorvicClient>()!;
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(stars) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(
            new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
            {
                uids = [.. session.Resolve<Kestrine.Rules.Rewards.UserTransactions>()!.GetAllSteps().Select(step => step.Uid)],
            });
        Kestrine.Rules.Execution.MorvicEnvironment.IsDebug = true;
        client.Execute(new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = CheatType.SkipTime, value1 = 25 * 60 });
    }

    /// <summary>
    /// Waits for the gift's screen to be active, then taps the second song and later the button
    /// that takes it. If the screen appears late, the steps follow in successive updates.
    /// </summary>
    public override void Update(float time)
    {
        if (SceneObject.FindAll<Kestrine.Screens.FirstRun.FreeSongChoicePromoScreen>()
            .FirstOrDefault(screen => screen.State == ScreenState.Active) is not { } present) return;
        if (done == 0 && time > 3)
            present.Object.GetAllInChildren<Kestrine.Screens.FirstRun.FtueSelectSongElement>().ElementAt(1).Get<UIButton>()!.OnTapped();
        else if (done == 1 && time > 4.5f) present.Object.GetAllInChildren<UIButton>().First(button => button.Name == "Take").OnTapped();
        else return;
        done++;
    }
}

/// <summary>A player who has won all songs and stars: the home screen, and then the cases.</summary>
public sealed class AllWon : Home
{
    public override float Duration => 4;

    protected override void Prepare(DiContainer session)
    {
        var songs = session.Resolve<UserBeatmaps>()!;
        // Copied first, because each unlocked song drops out of the unowned ones being enumerated.
        foreach (var song in session.Resolve<CampaignSongsSystem>()!.GetUnownedBeatmapsInUserCampaignEnumerable().ToList())
            songs.SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        foreach (var song in songs.Songs.Select(static owned => owned.template!).ToList())
            Homecoming.Play(session.Resolve<IMorvicClient>()!, song, 0.99);
        foreach (var song in session.Resolve<DeluxeBeatmaps>()!.DeluxeBeatmapsList)
        {
            songs.SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
            Homecoming.Play(session.Resolve<IMorvicClient>()!, song, 0.99);
        }
        // Follows all plays, so that one call clears the rewards of all of them. The star count is
        // far above the usual 20, to cover what this many plays bring.
        Homecoming.SeeRewards(session, stars: 1000);
        // Registered here but run at 2 seconds, so the home screen has the first half of the scene
        // to itself.
        At(2, () => session.Resolve<ScreenManager>()!.RequestDialog<Kestrine.Screens.Boxes.CaseInventoryDialog>());
    }
}
