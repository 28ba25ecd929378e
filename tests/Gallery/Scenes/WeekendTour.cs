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
    static DiContainer Menus => SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;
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
        var (client, song) = (Menus.Resolve<IMorvicClient>()!, Tour.GetPlayableBeatmapAtIndex(1)!);
        client.Execute(new RhythmGameIntro_MorvicAudit(song.Root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(song.Root) { song = song, uniqueId = "tour", associatedLiveOpsEvent = Tour.Template });
        client.Execute(new RhythmGameEnded_MorvicAudit(song.Root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = Tour.Template, eventPoints = 230,
            score = new(song.Root) { normalizedScore = 0.97, absoluteScore = 97_000 },
            scoreTypeCounts = [new(song.Root) { scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length }],
        });
        Menus.Resolve<LiveOpsTotaliserEventsFrontEnd>()!.ShowMainDialogRewardFlow(Tour, song);
    }
}
