/*
 * Receives the callbacks of notes in play, passes hits on to GameScoring, and keeps lists that
 * tests can assert on. Hits are scored first and then recorded, while misses, failures and haptic
 * beats are only recorded. Scoring must be set before the first hit, which PlayTest.Load does.
 * Load clears Events, but the other collections keep their contents across loads.
 */
namespace Kestrine.Play.Tests;

/// <summary>Scores the results that notes report, and records them: what happened, at which beat of the note, and when.</summary>
public sealed class PlayRecorder : IInteractionListener, IVisibleInteractionHandler
{
    public readonly record struct Event(string Name, double Time, int Beat = -1);

    public GameScoring Scoring { get; set; } = null!;
    public List<Event> Events { get; } = [];
    public List<ScoreInteractionResult> Results { get; } = [];
    public List<CollectableCollectionData> Collected { get; } = [];
    public HashSet<Interaction> Visible { get; } = [];

    /// <summary>Whether notes are only scored, and not recorded.</summary>
    public bool IsSilent { get; set; }

    public IEnumerable<string> Names => Events.Select(entry => entry.Name);

    /// <summary>
    /// Adding a note twice, or removing one that isn't there, fails the test. Start and end calls
    /// must therefore alternate for each note.
    /// </summary>
    public void InteractionVisibleStart(Interaction interaction) => Assert.True(Visible.Add(interaction));
    public void InteractionVisibleEnd(Interaction interaction) => Assert.True(Visible.Remove(interaction));

    public void Started(Interaction note, double time)
    {
        // Only held notes are scored at their start. Other notes get their score in Completed, so
        // scoring them here too would judge them twice.
        if (note is HeldInteraction) Note(Scoring.ScoreStart(note, time));
        Note(new Event("Started", time));
    }

    public void Completed(Interaction note, double time)
    {
        Note(note is HeldInteraction hold ? Scoring.ScoreEnd(hold, time) : Scoring.ScoreStart(note, time));
        Note(new Event("Completed", time));
    }

    public void BeatHit(HeldInteraction hold, int beatIndex, double time)
    {
        Scoring.ScoreBeat(hold, beatIndex);
        Note(new Event("BeatHit", time, beatIndex));
    }

    public void StartMissed(Interaction note, double time) => Note(new Event("StartMissed", time));
    public void Failed(Interaction note, double time) => Note(new Event("Failed", time));
    public void BeatMissed(HeldInteraction hold, int beatIndex, double time) => Note(new Event("BeatMissed", time, beatIndex));
    public void HapticBeat(HeldInteraction hold, int beatIndex, double time) => Note(new Event("HapticBeat", time, beatIndex));

    /// <summary>
    /// IsSilent has no effect here. A star is also reported to the scoring, by its index.
    /// </summary>
    public void CollectableCollected(CollectableCollectionData data)
    {
        Collected.Add(data);
        if (data.Type == CollectableType.CheckPointStar) Scoring.StarCollected(data.Interaction.StarIndex);
    }

    public void CollectableMissed(CollectableCollectionData data) => Note(new Event("CollectableMissed", 0));

    void Note(Event entry)
    {
        if (!IsSilent) Events.Add(entry);
    }

    void Note(ScoreInteractionResult result)
    {
        if (!IsSilent) Results.Add(result);
    }
}
