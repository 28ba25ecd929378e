namespace Kestrine.Game.Tests.Play;

/// <summary>Scores what notes report, and writes it down: what happened, on which beat of the note, and when.</summary>
public sealed class PlayRecorder : IInteractionListener, IVisibleInteractionHandler
{
    public readonly record struct Event(string Name, double Time, int Beat = -1);

    public GameScoring Scoring { get; set; } = null!;
    public List<Event> Events { get; } = [];
    public List<ScoreInteractionResult> Results { get; } = [];
    public List<CollectableCollectionData> Collected { get; } = [];
    public HashSet<Interaction> Visible { get; } = [];

    public IEnumerable<string> Names => Events.Select(entry => entry.Name);

    public void InteractionVisibleStart(Interaction interaction) => Assert.True(Visible.Add(interaction));
    public void InteractionVisibleEnd(Interaction interaction) => Assert.True(Visible.Remove(interaction));

    public void TapComplete(TapInteraction tap, double timeOfComplete) { Results.Add(Scoring.ScoreTap(tap, timeOfComplete)); Events.Add(new("TapComplete", timeOfComplete)); }
    public void TapFailed(TapInteraction tap, double timeOfFail) => Events.Add(new("TapFailed", timeOfFail));
    public void HoldStartComplete(HoldInteraction hold, double timeOfStart) { Results.Add(Scoring.ScoreHoldStart(hold, timeOfStart)); Events.Add(new("HoldStartComplete", timeOfStart)); }
    public void HoldStartFailed(HoldInteraction hold, double timeOfFail) => Events.Add(new("HoldStartFailed", timeOfFail));
    public void HoldIntermediateScoringBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) { Scoring.ScoreHoldIntermediateBeat(hold, beatIndex); Events.Add(new("HoldIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void HoldIntermediateScoringBeatFailed(HoldInteraction hold, int beatIndex, double timeOfFail) => Events.Add(new("HoldIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void HoldHapticBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) => Events.Add(new("HoldHapticBeatComplete", timeOfComplete, beatIndex));
    public void HoldEndComplete(HoldInteraction hold, double timeOfComplete) { Results.Add(Scoring.ScoreHoldEndComplete(hold, timeOfComplete)); Events.Add(new("HoldEndComplete", timeOfComplete)); }
    public void SwitchHoldStartComplete(SwitchHoldInteraction switchHold, double timeOfStart, ScoreType scoreType) { Results.Add(Scoring.ScoreSwitchHoldStart(switchHold, timeOfStart, scoreType)); Events.Add(new("SwitchHoldStartComplete", timeOfStart)); }
    public void SwitchHoldUpdate(SwitchHoldInteraction switchHold, double songTime) { }
    public void SwitchHoldStartFailed(SwitchHoldInteraction switchHold, double timeOfFail) => Events.Add(new("SwitchHoldStartFailed", timeOfFail));
    public void SwitchHoldIntermediateScoringBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete, ScoreType scoreType) { Scoring.ScoreSwitchHoldIntermediateBeat(switchHold, beatIndex, scoreType); Events.Add(new("SwitchHoldIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void SwitchHoldIntermediateScoringBeatFailed(SwitchHoldInteraction switchHold, int beatIndex, double timeOfFail) => Events.Add(new("SwitchHoldIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void SwitchHoldHapticBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete) => Events.Add(new("SwitchHoldHapticBeatComplete", timeOfComplete, beatIndex));
    public void SwitchHoldEndComplete(SwitchHoldInteraction switchHold, double timeOfComplete) { Results.Add(Scoring.ScoreSwitchHoldEndComplete(switchHold, timeOfComplete)); Events.Add(new("SwitchHoldEndComplete", timeOfComplete)); }
    public void FlickStart(FlickInteraction flick, double timeOfStart) => Events.Add(new("FlickStart", timeOfStart));
    public void FlickComplete(FlickInteraction flick, double timeOfComplete) { Results.Add(Scoring.ScoreFlickComplete(flick, timeOfComplete)); Events.Add(new("FlickComplete", timeOfComplete)); }
    public void FlickFailed(FlickInteraction flick, double timeOfFail) => Events.Add(new("FlickFailed", timeOfFail));
    public void FlickFailedWithoutInteraction(FlickInteraction flick, double timeOfFail) => Events.Add(new("FlickFailedWithoutInteraction", timeOfFail));
    public void HoldFlickStartComplete(HoldFlickInteraction holdFlick, double timeOfStart) { Results.Add(Scoring.ScoreHoldFlickStart(holdFlick, timeOfStart)); Events.Add(new("HoldFlickStartComplete", timeOfStart)); }
    public void HoldFlickStartFailed(HoldFlickInteraction holdFlick, double timeOfFail) => Events.Add(new("HoldFlickStartFailed", timeOfFail));
    public void HoldFlickIntermediateScoringBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) { Scoring.ScoreHoldFlickIntermediateBeat(holdFlick, beatIndex); Events.Add(new("HoldFlickIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void HoldFlickIntermediateScoringBeatFailed(HoldFlickInteraction holdFlick, int beatIndex, double timeOfFail) => Events.Add(new("HoldFlickIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void HoldFlickHapticBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) => Events.Add(new("HoldFlickHapticBeatComplete", timeOfComplete, beatIndex));
    public void HoldFlickEndFlickComplete(HoldFlickInteraction holdFlick, double timeOfComplete) { Results.Add(Scoring.ScoreHoldFlickFlickComplete(holdFlick, timeOfComplete)); Events.Add(new("HoldFlickEndFlickComplete", timeOfComplete)); }
    public void HoldFlickEndFlickFailed(HoldFlickInteraction holdFlick, double timeOfFail) => Events.Add(new("HoldFlickEndFlickFailed", timeOfFail));
    public void HoldFlickFailedWithoutInteraction(HoldFlickInteraction holdFlick, double timeOfFail) => Events.Add(new("HoldFlickFailedWithoutInteraction", timeOfFail));
    public void SwitchHoldFlickStartComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfStart, ScoreType scoreType) { Results.Add(Scoring.ScoreSwitchHoldFlickStart(switchHoldFlick, timeOfStart, scoreType)); Events.Add(new("SwitchHoldFlickStartComplete", timeOfStart)); }
    public void SwitchHoldFlickTouchingPreFlickUpdate(SwitchHoldFlickInteraction switchHoldFlick, double songTime) { }
    public void SwitchHoldFlickStartFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) => Events.Add(new("SwitchHoldFlickStartFailed", timeOfFail));
    public void SwitchHoldFlickIntermediateScoringBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete, ScoreType scoreType) { Scoring.ScoreSwitchHoldFlickIntermediateBeat(switchHoldFlick, beatIndex, scoreType); Events.Add(new("SwitchHoldFlickIntermediateScoringBeatComplete", timeOfComplete, beatIndex)); }
    public void SwitchHoldFlickEndFlickComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfComplete) { Results.Add(Scoring.ScoreSwitchHoldFlickFlickComplete(switchHoldFlick, timeOfComplete)); Events.Add(new("SwitchHoldFlickEndFlickComplete", timeOfComplete)); }
    public void SwitchHoldFlickEndFlickFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) => Events.Add(new("SwitchHoldFlickEndFlickFailed", timeOfFail));
    public void SwitchHoldFlickIntermediateScoringBeatFailed(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfFail) => Events.Add(new("SwitchHoldFlickIntermediateScoringBeatFailed", timeOfFail, beatIndex));
    public void SwitchHoldFlickHapticBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete) => Events.Add(new("SwitchHoldFlickHapticBeatComplete", timeOfComplete, beatIndex));

    public void CollectableCollected(CollectableCollectionData data)
    {
        Collected.Add(data);
        if (data.Type == CollectableType.CheckPointStar) Scoring.StarCollected(data.Interaction.StarIndex);
    }

    public void CollectableMissed(CollectableCollectionData data) => Events.Add(new("CollectableMissed", 0));
}
