using Gallery.Play;
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Play;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Totaliser;

namespace Gallery.Scenes;

/// <summary>A weekend's tour: its panel among the events, its dialog, and what a play for it brings.</summary>
public class WeekendTour : Events
{
    int done;

    public override float Duration => 14;
    protected virtual string? Language => null;
    protected static DiContainer Menus => SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;
    protected static LiveOpsTotaliserEvent Tour => Menus.Resolve<UserLiveOpsEvents>()!.FindAnyTyped<LiveOpsTotaliserEvent>()!;

    public override void Build()
    {
        Time.UtcNow = new(2026, 12, 26, 12, 0, 0, DateTimeKind.Utc);
        base.Build();
        if (Language == null) return;
        Lang.Language = Vantor.Text.Font.Language = Language;
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
    }

    public override void Update(float time)
    {
        (float Time, Action Do)[] steps =
        [
            (0.8f, () => SceneObject.FindAll<TotaliserEvent_ListElement>()[0].Object.GetInParents<ScrollView>(true)!.NormalizedPosition = Vector2.Zero),
            (2, () => Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialog(Tour, MainMenuState.Events)),
            (4, () => Dialog.Close()),
            (5, PlayASong),
        ];
        if (done < steps.Length && time > steps[done].Time) steps[done++].Do();
    }

    static TotaliserEvent_MainDialog Dialog => SceneObject.FindAll<TotaliserEvent_MainDialog>()[0];

    static void PlayASong()
    {
        var song = Tour.GetPlayableBeatmapAtIndex(1)!;
        FinishSong(song, 230);
        Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialogRewardFlow(Tour, song);
    }

    protected static void FinishSong(BeatmapTemplate song, int points)
    {
        var client = Menus.Resolve<IMorvicClient>()!;
        client.Execute(new RhythmGameIntro_MorvicAudit(song.Root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(song.Root) { song = song, uniqueId = "tour", associatedLiveOpsEvent = Tour.Template });
        client.Execute(new RhythmGameEnded_MorvicAudit(song.Root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = Tour.Template, eventPoints = points,
            score = new(song.Root) { normalizedScore = 0.97, absoluteScore = 97_000 },
            scoreTypeCounts = [new(song.Root) { scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length }],
        });
    }
}

public sealed class WeekendTourGerman : WeekendTour
{
    protected override string? Language => "de";
}

/// <summary>A song of the tour, from its first notes to the results, and back at the tour.</summary>
public sealed class TourSong : WeekendTour
{
    Bot bot = null!;
    int done;

    public override float Duration => 30;

    public override void Build()
    {
        base.Build();
        Await(() => Tour != null && !Menus.Resolve<InteractionLocker>()!.Locked);
        Menus.Resolve<Kestrine.Screens.Events.LiveOpsEventsFrontEnd>()!.StartRhythmGameForEvent(Tour, Tour.GetPlayableBeatmapAtIndex(0)!, fromHomeScreen: false);
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        bot = new(DiSceneContext.Current!.Container);
    }

    public override void Update(float time)
    {
        if (done == 0) bot.Play();
        (float Time, Action Do)[] steps = [(14, bot.Controller.SkipToEndOfSong), (23, () => Press("MorePoints")), (26, () => Press("Continue"))];
        if (done < steps.Length && time > steps[done].Time) steps[done++].Do();
    }

    static void Press(string name) => SceneObject.FindAll<Kestrine.Screens.Results.SongResultsScreen>()[0].GetAllInChildren<UIButton>().First(button => button.Object.Name == name).OnTapped();
}

/// <summary>Home while there is a tour, with a song that counts for it, and points that the player hasn't seen yet.</summary>
public sealed class TourAtHome : WeekendTour
{
    int done;

    public override float Duration => 8;

    public override void Update(float time)
    {
        (float Time, Action Do)[] steps =
        [
            (1, () => FinishSong(Tour.GetPlayableBeatmapAtIndex(0)!, 130)),
            (2, () => Menus.Resolve<Kestrine.Screens.Home.PlaySongScreenController>()!.SetSong(Tour.GetPlayableBeatmapAtIndex(0)!, SongSelectSourceType.LiveEvent, playAudio: false)),
            (2.2f, () => Menus.Resolve<ICoroutineRunner>()!.StartCoroutine(Menus.Resolve<Kestrine.Screens.Menu.MainMenuController>()!.StartFlow(Kestrine.Screens.Menu.MainMenuModel.Tab.Main))),
        ];
        if (done < steps.Length && time > steps[done].Time) steps[done++].Do();
    }
}
