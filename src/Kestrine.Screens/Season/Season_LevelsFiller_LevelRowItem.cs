using System.Collections;
using Quillon.UI.Lists;
using static Kestrine.Rules.Seasons.UserSeasons;

namespace Kestrine.Screens.Season;

/// <summary>
/// The row for a level of the season. It shows the level's number, the free reward on one side, and the pass's reward on the other.
/// </summary>
public sealed class Season_LevelsFiller_LevelRowItem : BaseListItem<Season_LevelsFiller.Data>
{
    [Inject] readonly UserSeasons userSeasons = null!;

    [Authored] TamberText levelTxt = null!;
    [Authored] TamberText? numRewardsTxt = null;
    /// <summary>The background of <see cref="numRewardsTxt"/>. Both are shown and hidden together.</summary>
    [Authored] SceneObject? numRewardsSign = null;
    [Authored] Season_LevelRewardElement freeReward = null!, premiumReward = null!;
    [Authored] UIButtonText skipLevelButton = null!;
    [Authored] SceneObject? reached = null, wayBefore = null, wayAfter = null;
    /// <summary>Two halves of the line that shows the player's progress. They fill downwards.</summary>
    [Authored] UIRect? wayBeforeFill = null, wayAfterFill = null;
    [Authored] FlowMotion levelCompletedAnimation = null!;
    /// <summary>
    /// <see cref="animateSkipIn"/> is played when the button for buying the next level appears, and <see cref="animateSkipOut"/> when it
    /// disappears.
    /// </summary>
    [Authored] FlowMotion? animateSkipIn = null, animateSkipOut = null;
    /// <summary>Has the states "pastLevel", "currentLevel", "futureLevel" and "customLevelSkip".</summary>
    [Authored] FlowMultiToggle? state = null;

    Season_LevelsFiller.Data? drawn;
    bool showsSkip;
    Routine? hidingSkip;

    /// <summary>The level whose rewards the row shows. In the row of all bonus levels, this isn't always the same level.</summary>
    public int LevelOfRewards { get; private set; }

    protected override void OnCreated()
    {
        foreach (var cell in (Season_LevelRewardElement[])[freeReward, premiumReward])
        {
            cell.Selected += reward => Config?.Controller.OnRewardSelected(reward);
            cell.DetailsAskedFor += reward => Config?.Controller.OnDetailsClicked(reward);
        }
        skipLevelButton.AddListener(() => Config?.Controller.OnSkipLevelClicked());
    }

    public override void Refresh()
    {
        if (Config is not { } row) return;
        var shown = row.Controller.LastSeenLevelIndex;
        var waiting = row.IsBonusLevel ? userSeasons.GetAllClaimableRewards().FindAll(reward => reward.LevelIndex >= row.LevelIndex) : [];
        ShowWaiting(waiting.Count);
        var level = row.IsBonusLevel ? FindBonusLevelToShow(row, waiting) : row.LevelIndex;
        LevelOfRewards = level;
        var isReached = level <= shown;

        // The row of all bonus levels shows the number of the level that the player has reached, even if they haven't claimed the rewards
        // of earlier levels yet.
        var number = row.IsBonusLevel ? Math.Max(level, userSeasons.LevelIndex) : level;
        levelTxt.SetLoc(number + 1);
        GameObjectUtils.SetActiveIfExists(reached, isReached);
        freeReward.Setup(userSeasons.CreateRewardPointer(level, RewardType.Free), isReached);
        premiumReward.Setup(userSeasons.CreateRewardPointer(level, RewardType.Premium), isReached);
        foreach (var cell in (Season_LevelRewardElement[])[freeReward, premiumReward])
            cell.UpdateCallingCardLevel(Math.Max(shown, level));

        var cost = userSeasons.TryGetSkipLevelCost();
        var next = shown + 1;
        var canSkip = cost != null && (row.IsBonusLevel ? next >= row.LevelIndex : next == row.LevelIndex)
            && next <= userSeasons.MaxLevelIndex && userSeasons.LevelIndex == next - 1 && userSeasons.GetCanSkipLevel(next - 1);
        // The button is animated only if the row already showed this level, and not if the row has just become visible.
        if (canSkip != showsSkip || row != drawn) ShowSkip(canSkip, animate: row == drawn);
        drawn = row;

        if (state)
        {
            state["pastLevel"] = isReached;
            state["futureLevel"] = !isReached;
            state["currentLevel"] = number == shown;
            state["customLevelSkip"] = canSkip;
        }

        if (cost != null) skipLevelButton.ShowPrice(cost.currency, cost.amount);
        GameObjectUtils.SetActiveIfExists(wayBefore, row.LevelIndex > 0);
        GameObjectUtils.SetActiveIfExists(wayAfter, !row.IsLast);
        ShowWay();
    }

    public override void Clear()
    {
        base.Clear();
        drawn = null;
        freeReward.Clear();
        premiumReward.Clear();
    }

    void ShowSkip(bool canSkip, bool animate)
    {
        showsSkip = canSkip;
        hidingSkip?.Stop();
        if (animateSkipOut && hidingSkip != null)
        {
            animateSkipOut.Skip();
            animateSkipOut.RestoreToOriginalState();
        }
        hidingSkip = animate && !canSkip && animateSkipOut ? StartRoutine(HideSkip(animateSkipOut)) : null;
        if (hidingSkip == null) skipLevelButton.Object.Active = canSkip;
        if (animate && canSkip && animateSkipIn) animateSkipIn.PlayFromStart();
    }

    IEnumerator HideSkip(FlowMotion motion)
    {
        yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
        skipLevelButton.Object.Active = false;
    }

    /// <summary>Shows how many rewards can be claimed in this row. Hides the number if there is only one reward, or none.</summary>
    void ShowWaiting(int count)
    {
        if (!numRewardsTxt) return;
        (numRewardsSign ? numRewardsSign : numRewardsTxt.Object).Active = count > 1;
        numRewardsTxt.SetLoc(count);
    }

    /// <summary>
    /// Returns the first bonus level with a reward that can be claimed. If there is none, returns the next level that the player can reach.
    /// </summary>
    int FindBonusLevelToShow(Season_LevelsFiller.Data row, List<LevelRewardPointer> waiting) =>
        waiting is [var first, ..] ? first.LevelIndex : Math.Clamp(userSeasons.LevelIndex + 1, row.LevelIndex, userSeasons.MaxLevelIndex);

    /// <summary>
    /// Updates this row's part of the line that shows the player's progress. The line runs from the middle of one row to the middle of the
    /// next.
    /// </summary>
    public void ShowWay()
    {
        if (Config is not { } row) return;
        var beyond = row.Controller.ShownLevel - row.LevelIndex;
        Fill(wayBeforeFill, beyond * 2 + 1);
        Fill(wayAfterFill, beyond * 2);
    }

    static void Fill(UIRect? fill, float amount)
    {
        if (fill) fill.AnchorMin = fill.AnchorMin with { Y = 1 - Math.Clamp(amount, 0, 1) };
    }

    public void PlayLevelCompleted()
    {
        Refresh();
        levelCompletedAnimation.PlayFromStart();
        freeReward.PlayUnlocked();
        premiumReward.PlayUnlocked();
    }
}
