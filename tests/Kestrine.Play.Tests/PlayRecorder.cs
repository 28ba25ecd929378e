namespace Kestrine.Play.Tests;

/// <summary>Scores what notes report, and writes it down: what happened, on which beat of the note, and when.</summary>
public sealed class PlayRecorder : IInteractionListener, IVisibleInteractionHandler
{
    public readonly record struct Event(string Name, double Time, int Beat = -1);

    public GameScoring Scoring { get; set; } = null!;
    public List<Event> Events { get; } = [];
    public List<ScoreInteractionResult> Results { get; } = [];
    public List<CollectableCollectionData> Collected { get; } = [];
    public HashSet<Interaction> Visible { get; } = [];

    /// <summary>Scores, but writes nothing down.</summary>
    public bool IsSilent { get; set; }

    public IEnumerable<string> Names => Events.Select(entry => entry.Name);

    public void InteractionVisibleStart(Interaction interaction) => Assert.True(Visible.Add(interaction));
    public void InteractionVisibleEnd(Interaction interaction) => Assert.True(Visible.Remove(interaction));

    public void TapComplete(TapInteraction tap,
        double timeOfComplete) { Note(Scoring.ScoreTap(tap, timeOfComplete)); Note(new Event("TapComplete", timeOfComplete)); }
    public void TapFailed(TapInteraction tap, double timeOfFail) => Note(new Event("TapFailed", timeOfFail));
    public void HoldStartComplete(HoldInteraction hold,
        double timeOfStart) { Note(Scoring.ScoreHoldStart(hold, timeOfStart)); Note(new Event("HoldStartComplete", timeOfStart)); }
    public void HoldStartFailed(HoldInteraction hold, double timeOfFail) => Note(new Event("HoldStartFailed", timeOfFail));
    public void HoldIntermediateScoringBeatComplete(
        HoldInteraction hold, int beatIndex,
        double timeOfComplete) { Scoring.ScoreHoldIntermediateBeat(hold, beatIndex); Note(new Event("HoldIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void HoldIntermediateScoringBeatFailed(HoldInteraction hold, int beatIndex, double timeOfFail) =>
        Note(new Event("HoldIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void HoldHapticBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) =>
        Note(new Event("HoldHapticBeatComplete", timeOfComplete, beatIndex));
    public void HoldEndComplete(
        HoldInteraction hold,
        double timeOfComplete) { Note(Scoring.ScoreHoldEndComplete(hold, timeOfComplete)); Note(new Event("HoldEndComplete", timeOfComplete)); }
    public void SwitchHoldStartComplete(
        SwitchHoldInteraction switchHold, double timeOfStart,
        ScoreType scoreType) { Note(Scoring.ScoreSwitchHoldStart(switchHold, timeOfStart, scoreType)); Note(new Event("SwitchHoldStartComplete", timeOfStart)); }
    public void SwitchHoldUpdate(SwitchHoldInteraction switchHold, double songTime) { }
    public void SwitchHoldStartFailed(SwitchHoldInteraction switchHold, double timeOfFail) =>
        Note(new Event("SwitchHoldStartFailed", timeOfFail));
    public void SwitchHoldIntermediateScoringBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete,
        ScoreType scoreType) { Scoring.ScoreSwitchHoldIntermediateBeat(switchHold, beatIndex, scoreType); Note(new Event("SwitchHoldIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void SwitchHoldIntermediateScoringBeatFailed(SwitchHoldInteraction switchHold, int beatIndex, double timeOfFail) =>
        Note(new Event("SwitchHoldIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void SwitchHoldHapticBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete) =>
        Note(new Event("SwitchHoldHapticBeatComplete", timeOfComplete, beatIndex));
    public void SwitchHoldEndComplete(
        SwitchHoldInteraction switchHold,
        double timeOfComplete) { Note(Scoring.ScoreSwitchHoldEndComplete(switchHold, timeOfComplete)); Note(new Event("SwitchHoldEndComplete", timeOfComplete)); }
    public void FlickStart(FlickInteraction flick, double timeOfStart) => Note(new Event("FlickStart", timeOfStart));
    public void FlickComplete(
        FlickInteraction flick,
        double timeOfComplete) { Note(Scoring.ScoreFlickComplete(flick, timeOfComplete)); Note(new Event("FlickComplete", timeOfComplete)); }
    public void FlickFailed(FlickInteraction flick, double timeOfFail) => Note(new Event("FlickFailed", timeOfFail));
    public void FlickFailedWithoutInteraction(FlickInteraction flick, double timeOfFail) =>
        Note(new Event("FlickFailedWithoutInteraction", timeOfFail));
    public void HoldFlickStartComplete(
        HoldFlickInteraction holdFlick,
        double timeOfStart) { Note(Scoring.ScoreHoldFlickStart(holdFlick, timeOfStart)); Note(new Event("HoldFlickStartComplete", timeOfStart)); }
    public void HoldFlickStartFailed(HoldFlickInteraction holdFlick, double timeOfFail) =>
        Note(new Event("HoldFlickStartFailed", timeOfFail));
    public void HoldFlickIntermediateScoringBeatComplete(
        HoldFlickInteraction holdFlick, int beatIndex,
        double timeOfComplete) { Scoring.ScoreHoldFlickIntermediateBeat(holdFlick, beatIndex); Note(new Event("HoldFlickIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void HoldFlickIntermediateScoringBeatFailed(HoldFlickInteraction holdFlick, int beatIndex, double timeOfFail) =>
        Note(new Event("HoldFlickIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void HoldFlickHapticBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) =>
        Note(new Event("HoldFlickHapticBeatComplete", timeOfComplete, beatIndex));
    public void HoldFlickEndFlickComplete(
        HoldFlickInteraction holdFlick,
        double timeOfComplete) { Note(Scoring.ScoreHoldFlickFlickComplete(holdFlick, timeOfComplete)); Note(new Event("HoldFlickEndFlickComplete", timeOfComplete)); }
    public void HoldFlickEndFlickFailed(HoldFlickInteraction holdFlick, double timeOfFail) =>
        Note(new Event("HoldFlickEndFlickFailed", timeOfFail));
    public void HoldFlickFailedWithoutInteraction(HoldFlickInteraction holdFlick, double timeOfFail) =>
        Note(new Event("HoldFlickFailedWithoutInteraction", timeOfFail));
    public void SwitchHoldFlickStartComplete(
        SwitchHoldFlickInteraction switchHoldFlick, double timeOfStart,
        ScoreType scoreType) { Note(Scoring.ScoreSwitchHoldFlickStart(switchHoldFlick, timeOfStart, scoreType)); Note(new Event("SwitchHoldFlickStartComplete", timeOfStart)); }
    public void SwitchHoldFlickTouchingPreFlickUpdate(SwitchHoldFlickInteraction switchHoldFlick, double songTime) { }
    public void SwitchHoldFlickStartFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) =>
        Note(new Event("SwitchHoldFlickStartFailed", timeOfFail));
    public void SwitchHoldFlickIntermediateScoringBeatComplete(
        SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete,
        ScoreType scoreType) { Scoring.ScoreSwitchHoldFlickIntermediateBeat(switchHoldFlick, beatIndex, scoreType); Note(new Event("SwitchHoldFlickIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void SwitchHoldFlickEndFlickComplete(
        SwitchHoldFlickInteraction switchHoldFlick,
        double timeOfComplete) { Note(Scoring.ScoreSwitchHoldFlickFlickComplete(switchHoldFlick, timeOfComplete)); Note(new Event("SwitchHoldFlickEndFlickComplete", timeOfComplete)); }
    public void SwitchHoldFlickEndFlickFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) =>
        Note(new Event("SwitchHoldFlickEndFlickFailed", timeOfFail));
    public void SwitchHoldFlickIntermediateScoringBeatFailed(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex,
        double timeOfFail) => Note(new Event("SwitchHoldFlickIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void SwitchHoldFlickHapticBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete) =>
        Note(new Event("SwitchHoldFlickHapticBeatComplete", timeOfComplete, beatIndex));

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
