using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Rewards;
using CollectionState = Kestrine.Rules.LiveOps.TotaliserProgress.CollectionState;

namespace Kestrine.Screens.Totaliser;

/// <summary>Shows a reward of a totaliser event, and the player's progress towards it.</summary>
public sealed class TotaliserRewardElement : UIElement
{
    const int NoSuchStep = 3053;

    [Inject] readonly EventBus eventBus = null!;
    [Inject(Optional = true)] readonly RewardElementTexts? rewardElementTexts = null;

    [Authored] RewardElement? rewardElement = null;
    [Authored] TotaliserEvent_IconElement? eventIcon = null;
    [Authored] TamberText? rewardNameTxt = null;
    /// <summary>Has the states "notReached", "collectable", "collected" and "hasNextLevel".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] TamberText? countTxt = null, progressTxt = null;
    /// <summary>Whether the progress is counted from 0. Otherwise it is counted from the previous reward.</summary>
    [Authored] bool showFullPoints = false;
    [Authored] Image? progressImg = null, nextLvlProgressImg = null;
    [Authored] Graphic[] thingsToColor = [];
    [Authored] Color claimableColor = new(0.5f, 0.5f, 0.5f, 1), notReachedColor = Color.White, claimedColor = Color.White;
    [Authored] UIButton? claimClicked = null;
    [Authored] uint audioRewardReached = 0, audioFinalRewardReached = 0;

    TotaliserProgress totaliserProgress = null!;
    bool hasEnoughPoints;
    Action<TotaliserRewardElement>? clickedCallback;

    public int RewardIndex { get; private set; } = -1;
    /// <summary>The visible reward. It may be a replacement for one that the player already owns.</summary>
    public BaseRewardTemplate? Reward { get; private set; }

    [Inject]
    void Listen()
    {
        if (claimClicked) claimClicked.AddListener(() => clickedCallback?.Invoke(this));
    }

    /// <summary>
    /// Shows the first reward for which these points aren't enough. If they are enough for all, shows the last one. Called in each frame
    /// while the points are counting up.
    /// </summary>
    public void Setup(LiveOpsTotaliserEvent evt, int pointsToUse)
    {
        var index = evt.TotaliserProgress.GetRewardIndexWorkingTowardsAt(pointsToUse);
        if (index == RewardIndex && evt.TotaliserProgress == totaliserProgress) UpdateState(pointsToUse, CurrencyTotaliserSource.FromCode);
        else Setup(evt, index, pointsToUse, null);
    }

    public void Setup(LiveOpsTotaliserEvent evt, int rewardIndex, int pointsToUse, Action<TotaliserRewardElement>? clickedCallback)
    {
        this.clickedCallback = clickedCallback;
        var progress = evt.TotaliserProgress;
        if (progress.GetTotaliserAtIndex(rewardIndex) is not { } step)
        {
            Logger.WarnWithCode(
                null, NoSuchStep, "TotaliserRewardElement rewardIndex_", rewardIndex, "is out of range. numRewards:",
                progress.Rewards.Length);
            return;
        }

        totaliserProgress = progress;
        RewardIndex = rewardIndex;
        Reward = progress.FindRewardToShow(rewardIndex);

        if (rewardElement) rewardElement.Setup(Reward);
        if (eventIcon) eventIcon.Setup(evt.Template);
        UIUtils.TrySetLoc(countTxt, step.countRequired);
        if (rewardNameTxt && rewardElementTexts != null) rewardNameTxt.SetLoc(rewardElementTexts.GetShortTranslator(Reward));
        UpdateState(pointsToUse, CurrencyTotaliserSource.FromCode);
    }

    /// <param name="pointsOverride">
    /// The points that the player has seen so far. If null, all their points are used. Whether the reward can be claimed always depends on
    /// all points.
    /// </param>
    public void UpdateState(int? pointsOverride, CurrencyTotaliserSource source)
    {
        if (totaliserProgress?.GetTotaliserAtIndex(RewardIndex) is not { } step) return;
        var points = pointsOverride ?? totaliserProgress.TotalPointsCollected;
        var hadEnoughPoints = hasEnoughPoints;
        hasEnoughPoints = points >= step.countRequired;
        var shown = hasEnoughPoints ? totaliserProgress.GetStateAtIndex(RewardIndex) : CollectionState.NotReached;
        if (state)
        {
            state["collectable"] = shown == CollectionState.Collectable;
            state["collected"] = shown == CollectionState.Collected;
            state["notReached"] = shown is not (CollectionState.Collectable or CollectionState.Collected);
            state["hasNextLevel"] = totaliserProgress.GetTotaliserAtIndex(RewardIndex + 1) != null;
        }
        foreach (var graphic in thingsToColor)
            graphic.Color = shown switch
            {
                CollectionState.Collectable => claimableColor, CollectionState.Collected => claimedColor, _ => notReachedColor,
            };
        if (source == CurrencyTotaliserSource.FromAnimation && hasEnoughPoints && !hadEnoughPoints)
            eventBus.Fire(
                new PostAudioEvent(Config.AudioConfig.GetAudioEventById(
                    totaliserProgress.IsLastReward(RewardIndex) ? audioFinalRewardReached : audioRewardReached)));

        var from = totaliserProgress.GetTotaliserAtIndex(RewardIndex - 1)?.countRequired ?? 0;
        int span = Math.Max(0, step.countRequired - from), within = Math.Clamp(points - from, 0, span);
        var (count, total) = showFullPoints ? (points, step.countRequired) : (within, span);
        if (progressTxt) progressTxt.SetLoc(TamberLang.GetTranslator("countOfTotal").Bind("count", count).Bind("total", total));
        if (progressImg) progressImg.FillAmount = total == 0 ? 1 : Math.Min(1, (float)count / total);
        if (nextLvlProgressImg && totaliserProgress.GetTotaliserAtIndex(RewardIndex + 1) is { } next
            && next.countRequired > step.countRequired)
            nextLvlProgressImg.FillAmount = (float)(points - step.countRequired) / (next.countRequired - step.countRequired);
    }
}
