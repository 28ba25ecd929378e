namespace Kestrine.Play.Score;

public enum StreakMilestoneChangeType { Init, LevelUp, StreakCounterReached, Reduced, Reset }

/// <summary>Sent when the streak has reached another milestone, or a number that is celebrated.</summary>
public readonly record struct UpdateVisualsForStreakMilestone_Event(StreakMilestoneChangeType StreakMilestoneChangeType, int StreakAmount);

/// <summary>Shows the multiplier, and a ring that fills up until the next multiplier is reached.</summary>
public interface IStreakHud
{
    void SetStreakMilestone(StreakMilestoneChangeType changeType, StreakColorData previous, StreakColorData current, StreakColorData next,
        StreakColorData nextMultiplierChange);
    void SetStreakCount(int streak);
}

/// <summary>Shows the player that the streak has grown, was set back or has ended.</summary>
public interface IStreakFeedback
{
    void ShowStreakMilestone(StreakColorData streakData, int amount);
    void ShowStreakReduction(StreakColorData streakData);
    void ShowStreakReset();
}

/// <summary>Updates everything on the screen that depends on the streak.</summary>
public sealed class UpdateVisualsForStreakMilestone_Command(
    GameScoring gameScoring, IStreakHud streakHud, IStreakFeedback streakFeedback,
    Signal<VisualIntensityChange_Event> visualIntensityChange, GameStreakColorController gameStreakColorController,
    Signal<StreakIndexChangedEvent> streakIndexChanged)
    : SignalCommand<UpdateVisualsForStreakMilestone_Event>
{
    public override void Execute(UpdateVisualsForStreakMilestone_Event evt)
    {
        var streak = gameScoring.ScoringStreakTracker;
        var current = streak.CurrentScoringStreakData;
        var isInstant = evt.StreakMilestoneChangeType == StreakMilestoneChangeType.Init;

        streakHud.SetStreakMilestone(
            evt.StreakMilestoneChangeType, streak.PreviousScoringStreakData, current, streak.NextScoringStreakData,
            streak.NextMultiplierChangeData);
        streakHud.SetStreakCount(streak.StreakForMultipliers);
        visualIntensityChange.Dispatch(new(streak.CurrentScoringStreakMilestoneVisualIntensity, isInstant));
        streakIndexChanged.Dispatch(new(streak.CurrentScoringStreakMilestoneIndex));

        switch (evt.StreakMilestoneChangeType)
        {
            case StreakMilestoneChangeType.LevelUp or StreakMilestoneChangeType.StreakCounterReached:
                streakFeedback.ShowStreakMilestone(current, evt.StreakAmount);
                break;
            case StreakMilestoneChangeType.Reduced:
                streakFeedback.ShowStreakReduction(current);
                break;
            case StreakMilestoneChangeType.Reset:
                streakFeedback.ShowStreakReset();
                break;
        }

        gameStreakColorController.SetStreakColor(current, isInstant);
    }
}

public readonly record struct StreakIndexChangedEvent(int StreakIndex);
