/*
 * Counts judgements on screen, three to a row. Setup creates one text for each configured score
 * type and stores it in a dictionary under that type. A recorded score updates its own text, while
 * the intro of a song, or showing the panel, updates all of them. The numbers are read from the
 * scene's GameScoring, not counted here.
 */
namespace Kestrine.Workshop.Overlay;

/// <summary>Shows how often the running play has given each judgement.</summary>
public sealed class QAOverlayGameScoringElement : QAOverlayElement
{
    readonly Dictionary<ScoreType, (string Title, TamberText Text)> entries = [];

    protected override void Setup(ToolList controls)
    {
        var config = gameConfig.TopOfFunnelConfig;
        foreach (var some in config.DefaultScoreTypesForGame.Chunk(3))
        {
            var row = controls.Row();
            foreach (var type in some)
            {
                var name = Array.Find(config.ScoreTypeNames, name => name.scoreType == type)?.earlyNameLoc;
                // The name may already end with a plus.
                var title = name == null ? "" : Lang.Tran(name)?.TrimEnd('+') ?? "";
                // The plus is trimmed above and put back for this type alone, so "Perfect" and
                // "Perfect+" both become "Perfect+".
                if (type == ScoreType.APLUS) title += "+";
                entries[type] = (title, row.Status());
            }
        }

        eventBus.AddListener<ScoreRecordedEvent>(OnScoreRecorded);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged);
    }

    protected override void OnDestroyed()
    {
        eventBus.RemoveListener<ScoreRecordedEvent>(OnScoreRecorded);
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnStateChanged);
    }

    /// <summary>
    /// Makes up for scores that were ignored while the panel was hidden, since Show reads totals.
    /// </summary>
    protected override void Refresh()
    {
        foreach (var type in entries.Keys) Show(type);
    }

    void OnScoreRecorded(ScoreRecordedEvent score)
    {
        // Ignored while the panel is hidden, since an update would allocate memory during the play.
        if (IsActiveAndEnabled) Show(score.ScoreType);
    }

    void OnStateChanged(GameControllerStateChangedEvent changed)
    {
        if (changed.NewState == GameControllerState.SongIntro) Refresh();
    }

    void Show(ScoreType type)
    {
        // Score types without a text of their own are skipped. Without a running play, the count
        // is 0.
        if (!entries.TryGetValue(type, out var entry)) return;
        var scoring = DiSceneContext.Current is { } scene && scene ? scene.Container.Resolve<GameScoring>() : null;
        entry.Text.SetLocalisedText($"{entry.Title} {scoring?.ScoreTypeCounts[type] ?? 0}");
    }
}
