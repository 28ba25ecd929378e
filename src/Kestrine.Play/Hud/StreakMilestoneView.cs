/*
 * Keeps the progress that is drawn apart from the progress that it should reach.
 * SetStreakMilestone and SetStreakCount derive the destination from the streak's counts, and a
 * change of multiplier also starts an animation phase. Once Setup has run, OnUpdate lets Advance
 * move the drawn value frame by frame. Setup clears the progress and the full state, so it has to
 * come before the first milestone. A new milestone should come before its count, because the count
 * is measured between the milestone's bounds.
 */
namespace Kestrine.Play.Hud;

/// <summary>
/// Shows the multiplier, and a ring that fills up on the way to the next multiplier. When the next multiplier is reached, the ring fills
/// completely. When a multiplier is lost, the ring empties.
/// </summary>
public sealed class StreakMilestoneView : Component
{
    enum ProgressAnimationType { AimForDestination, AnimateToTop, AnimateToBottom }

    /// <summary>
    /// While aiming for the destination, the ring may rest up to this fraction away from it, which
    /// spares a redraw per frame. The other two phases ignore it, since they must reach their end
    /// to switch back to aiming.
    /// </summary>
    const float CloseEnough = 0.02f;

    [Inject] readonly KestrineFeatureScaling scaling = null!;

    [Authored] TamberText multiplierText = null!;
    [Authored] TamberText? multiplierX = null;
    [Authored] Image? streakProgress = null;
    // The speeds of the ring, in fractions of the ring per second.
    [Authored] float streakProgressAnimateSpeed = 0.5f, streakProgressAnimateToTopSpeed = 1, streakProgressDeclineAnimateSpeed = 2;

    bool setup, showStreakMeterAsFull;
    int streakMilestoneStartCount, streakMilestoneEndCount, streakCount;
    float streakMilestoneMultiplier = 1, streakVisualProgress, streakDestinationProgress;
    ProgressAnimationType progressAnimationType;

    public void Setup()
    {
        progressAnimationType = ProgressAnimationType.AimForDestination;
        streakVisualProgress = 0;
        streakDestinationProgress = 0;
        showStreakMeterAsFull = false;
        setup = true;
        ShowProgress();
    }

    public void SetStreakMilestone(
        StreakMilestoneChangeType type, StreakColorData previous, StreakColorData current, StreakColorData nextMultiplier)
    {
        var isOtherMultiplier = previous.ScoreMultiplier != current.ScoreMultiplier;
        if (!current.HasData())
        {
            streakMilestoneStartCount = 0;
            streakMilestoneMultiplier = 1;
            showStreakMeterAsFull = false;
        }
        else if (isOtherMultiplier || !previous.HasData()
            || type is StreakMilestoneChangeType.Init or StreakMilestoneChangeType.Reduced or StreakMilestoneChangeType.Reset)
        {
            // A level-up that keeps the multiplier skips this branch, so the ring spans all
            // milestones up to the next multiplier. With a start of 10 and the next multiplier at
            // 30, a milestone at 20 leaves the ring at 0.5 instead of emptying it.
            streakMilestoneStartCount = current.StreakCount;
            streakMilestoneMultiplier = current.ScoreMultiplier;
            showStreakMeterAsFull = current.ShowStreakAsFull;
        }
        streakMilestoneEndCount = nextMultiplier.HasData() ? nextMultiplier.StreakCount : 0;

        // Sets the drawn value along with the destination, so the ring needn't travel there. The
        // stored count is measured against the bounds that were just set.
        if (type == StreakMilestoneChangeType.Init)
            streakVisualProgress = streakDestinationProgress = showStreakMeterAsFull ? 1 : ProgressOf(streakCount);
        else if (type == StreakMilestoneChangeType.LevelUp && isOtherMultiplier)
        {
            progressAnimationType = ProgressAnimationType.AnimateToTop;
            streakDestinationProgress = 1;
        }
        else if (type is StreakMilestoneChangeType.Reduced or StreakMilestoneChangeType.Reset)
        {
            progressAnimationType = ProgressAnimationType.AnimateToBottom;
            // If there is current data, the start was just set to this same count, so the result
            // is 0 until the next count arrives.
            streakDestinationProgress = ProgressOf(current.StreakCount);
        }

        multiplierText.SetLoc(streakMilestoneMultiplier, maxDecimalPlaces: 2, minDecimalPlaces: 0);
        ShowProgress();
    }

    public void SetStreakCount(int count)
    {
        streakCount = count;
        // With bounds of 10 and 30, a count of 15 gives 0.25. A running fill or decline isn't
        // interrupted, as Advance then uses its own target.
        streakDestinationProgress = ProgressOf(count);
    }

    public void SetStreakColors(in GameStreakColors colors)
    {
        multiplierText.Color = colors.baseColor;
        if (multiplierX) multiplierX.Color = colors.baseColor;
        if (streakProgress) streakProgress.Color = colors.baseColor;
    }

    /// <summary>Returns how far the ring is filled at this count, or 0 after the last milestone.</summary>
    float ProgressOf(int count) => streakMilestoneEndCount == streakMilestoneStartCount ? 0
        : (count - streakMilestoneStartCount) / (float)(streakMilestoneEndCount - streakMilestoneStartCount);

    protected override void OnUpdate()
    {
        if (setup) Advance(Time.Delta);
    }

    void Advance(float delta)
    {
        if (showStreakMeterAsFull)
        {
            streakVisualProgress = 1;
            progressAnimationType = ProgressAnimationType.AimForDestination;
            ShowProgress();
            return;
        }
        (var speed, var target) = progressAnimationType switch
        {
            ProgressAnimationType.AnimateToBottom => (streakProgressDeclineAnimateSpeed, 0),
            ProgressAnimationType.AnimateToTop => (streakProgressAnimateToTopSpeed, 1),
            _ => (streakProgressAnimateSpeed, streakDestinationProgress),
        };
        // The ring first fills or empties completely, and then moves to its new value.
        if (progressAnimationType == ProgressAnimationType.AimForDestination && MathF.Abs(streakVisualProgress - target) <= CloseEnough)
            return;

        var isRising = target >= streakVisualProgress;
        // Without animations the ring jumps to the destination in any phase, and the speeds don't
        // matter.
        if (scaling.UIFeedbackAnimationsEnabled) streakVisualProgress += (isRising ? speed : -speed) * delta;
        else streakVisualProgress = streakDestinationProgress;
        // The comparison flips when the step has passed the target. At a speed of 1 and a delta of
        // 0.02, 0.99 becomes 1.01, so a fill ends here.
        if (target >= streakVisualProgress != isRising)
        {
            // A finished fill restarts from empty, so that the ring then climbs towards the next
            // multiplier.
            streakVisualProgress = progressAnimationType == ProgressAnimationType.AnimateToTop ? 0 : target;
            progressAnimationType = ProgressAnimationType.AimForDestination;
        }
        ShowProgress();
    }

    void ShowProgress()
    {
        if (streakProgress) streakProgress.FillAmount = streakVisualProgress;
    }
}
