using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Rewards;
using Vantor.Animation;
using CollectionState = Kestrine.Rules.LiveOps.TotaliserProgress.CollectionState;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// Shows the rewards of a totaliser event from left to right, with a marker for the player's points. Each reward takes up the same width,
/// and there is an empty space of that width at the beginning.
/// </summary>
public sealed class TotaliserRewardsListElement : UIElement
{
    const float ScrollSecs = 1;

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] TotaliserRewardElement? levelPrefab = null;
    /// <summary>The template for milestones, which are especially valuable rewards. If null, they look like all other rewards.</summary>
    [Authored] TotaliserRewardElement? milestonePrefab = null;
    /// <summary>The layout of the rewards. Its padding may move them to the right.</summary>
    [Authored] HorizontalLayoutGroup? rewardsLayout = null;
    /// <summary>Shows the progress to the first reward.</summary>
    [Authored] Image? lvlZeroProgressImg = null;
    [Authored] UIRect? countTrackingHolder = null, autoScrollTarget = null;
    [Authored] TamberText? countTxt = null;
    /// <summary>Whether the marker for the player's points also shows how many points are needed for the next reward.</summary>
    [Authored] bool countShowsGoal = true;
    /// <summary>
    /// The position where the marker for the player's points stays while the list scrolls below it. 0 is the left edge of the visible area,
    /// 1 the right one.
    /// </summary>
    [Authored] float autoScrollPercent = 0.32f;
    /// <summary>Shows the next milestone that isn't visible yet. <see cref="nextMilestoneBtn"/> scrolls to it.</summary>
    [Authored] RewardElement? nextMilestoneReward = null;
    [Authored] UIButton? nextMilestoneBtn = null;
    /// <summary>
    /// The position of a milestone in the visible area after the list has scrolled to it. 0 is the left edge, 1 the right one.
    /// </summary>
    [Authored] float milestoneScrollPercent = 0.85f;
    /// <summary>Has the state "hasNextScrollMilestone".</summary>
    [Authored] FlowMultiToggle? state = null;
    /// <summary>
    /// Scrolls to the last reward. If <see cref="finalReward"/> shows this reward, and it is a track skin, opens a preview of the skin
    /// instead.
    /// </summary>
    [Authored] UIButton? finalRewardBtn = null;
    [Authored] RewardElement? finalReward = null;
    [Authored] RewardDetailsPopup? rewardDetailsPopup = null;

    readonly List<TotaliserRewardElement> populatedElements = [];
    Action<TotaliserRewardElement>? claimClickedCallback;
    TotaliserProgress? totaliserProgress;
    BaseRewardTemplate? drawnMilestoneReward;

    float SlotWidth => levelPrefab ? levelPrefab.Rect.Width : 0;
    float WindowWidth =>
        levelPrefab && levelPrefab.Object.GetInParents<ScrollView>(true) is { } window ? window.Object.Rect!.Width : Rect.Width;

    protected override void OnCreated()
    {
        if (levelPrefab) levelPrefab.Object.Active = false;
        if (milestonePrefab) milestonePrefab.Object.Active = false;
        nextMilestoneBtn.TryAddListener(() =>
        {
            if (FindNextMilestone() is { } next) ScrollTo(next + 1, milestoneScrollPercent);
        });
        if (finalRewardBtn) finalRewardBtn.AddListener(OnFinalRewardClicked);
    }

    void OnFinalRewardClicked()
    {
        if (finalReward && populatedElements is [.., { Reward: TrackSkinRewardTemplate } last])
            ShowDetails(screenManager, rewardDetailsPopup, totaliserProgress!, last.RewardIndex, finalReward.Rect);
        else ScrollTo(populatedElements.Count, 0.8f);
    }

    void ScrollTo(float place, float windowPart) => Tweens.To(
        () => ScrollPosition, x => ScrollPosition = x, GetScrollPosition(place, windowPart),
        ScrollSecs).SetEase(Ease.InOutQuad).SetOwner(this);

    public void Setup(LiveOpsTotaliserEvent evt, int points, Action<TotaliserRewardElement>? claimClickedCallback)
    {
        this.claimClickedCallback = claimClickedCallback;
        if (evt.TotaliserProgress != totaliserProgress) Populate(evt.TotaliserProgress);
        // A reward may have been replaced, for instance if the player already has all its songs.
        for (var i = 0; i < populatedElements.Count; i++) populatedElements[i].Setup(evt, i, points, OnClicked);
        if (finalReward && populatedElements is [.., var last]) finalReward.Setup(last.Reward);
        UpdateState(points, snapScrollPosition: true, CurrencyTotaliserSource.FromCode);
    }

    void Populate(TotaliserProgress progress)
    {
        foreach (var element in populatedElements) element.Object.Destroy();
        populatedElements.Clear();
        totaliserProgress = progress;
        if (!levelPrefab) return;
        foreach (var reward in progress.Rewards)
        {
            var element = vantorFactory.InstantiateFromPrefab(
                reward.isMilestone && milestonePrefab ? milestonePrefab : levelPrefab, levelPrefab.Object.Parent)!;
            element.Object.Active = true;
            populatedElements.Add(element);
        }
        // The marker for the player's points is drawn in front of the rewards.
        if (countTrackingHolder) countTrackingHolder.Object.SiblingIndex = int.MaxValue;
    }

    public void UpdateState(int? pointsOverride, bool snapScrollPosition, CurrencyTotaliserSource source)
    {
        if (totaliserProgress == null) return;
        var points = pointsOverride ?? totaliserProgress.TotalPointsCollected;

        if (lvlZeroProgressImg)
            lvlZeroProgressImg.FillAmount =
                totaliserProgress.GetTotaliserAtIndex(0)?.countRequired is > 0 and var first ? (float)points / first : 1;
        if (populatedElements.Count == 0) return;
        foreach (var element in populatedElements) element.UpdateState(points, source);

        // The list scrolls by itself only if it has a marker for the player's points.
        if (!countTrackingHolder) return;
        var next = totaliserProgress.GetRewardIndexWorkingTowardsAt(points);
        int from = totaliserProgress.GetTotaliserAtIndex(next - 1)?.countRequired ?? 0, to = totaliserProgress.Rewards[next].countRequired;
        var place = next + (to > from ? Math.Clamp((float)(points - from) / (to - from), 0, 1) : 1);

        if (countTxt && countShowsGoal) countTxt.SetLocalisedText($"<b>{points}</b>/{to}");
        else UIUtils.TrySetLoc(countTxt, points);
        countTrackingHolder.SetAnchoredPositionX(GetPosition(place));
        ScrollPosition = GetScrollPosition(snapScrollPosition ? next : place, autoScrollPercent);
    }

    // Positions in the list. A place is counted in rewards: 0 is the start of the list, and 1 the first reward.

    float ScrollPosition
    {
        get => autoScrollTarget ? autoScrollTarget.AnchoredPosition.X : 0;
        set
        {
            if (autoScrollTarget) autoScrollTarget.SetAnchoredPositionX(value);
        }
    }

    float GetPosition(float place) => SlotWidth * (place + 0.5f) + (rewardsLayout ? rewardsLayout.Padding.X : 0);

    float GetScrollPosition(float place, float windowPart)
    {
        var left = SlotWidth / 2 + (WindowWidth - SlotWidth) * windowPart - GetPosition(place);
        return Math.Clamp(left, Math.Min(0, WindowWidth - SlotWidth * (populatedElements.Count + 1)), 0);
    }

    // The next milestone

    public void UpdateMilestoneIfRequired()
    {
        if (!autoScrollTarget || populatedElements.Count == 0) return;
        // If the button only scrolls to the last reward, it is hidden when the end of the list is visible.
        if (finalRewardBtn && !finalReward)
            finalRewardBtn.Object.Active = ScrollPosition + GetPosition(populatedElements.Count) > WindowWidth + SlotWidth / 2;
        if (!nextMilestoneReward) return;
        var milestone = FindNextMilestone() is { } next ? populatedElements[next].Reward : null;
        GameObjectUtils.SetActiveIfExists(nextMilestoneBtn, milestone != null);
        if (state) state["hasNextScrollMilestone"] = milestone != null;
        if (milestone == null || milestone == drawnMilestoneReward) return;
        drawnMilestoneReward = milestone;
        nextMilestoneReward.Setup(milestone);
    }

    int? FindNextMilestone()
    {
        if (totaliserProgress == null) return null;
        for (var i = 0; i < totaliserProgress.Rewards.Length; i++)
            if (totaliserProgress.Rewards[i].isMilestone && ScrollPosition + GetPosition(i + 1) > WindowWidth) return i;
        return null;
    }

    // Taps on rewards

    void OnClicked(TotaliserRewardElement element)
    {
        if (totaliserProgress!.GetStateAtIndex(element.RewardIndex) == CollectionState.Collectable) claimClickedCallback?.Invoke(element);
        else ShowDetails(screenManager, rewardDetailsPopup, totaliserProgress, element.RewardIndex, element.Rect);
    }

    /// <summary>Shows a reward's details: track skins in a preview, and all other rewards in a popup.</summary>
    public static void ShowDetails(
        ScreenManager screens, RewardDetailsPopup? popup, TotaliserProgress progress, int rewardIndex, UIRect over)
    {
        var reward = progress.FindRewardToShow(rewardIndex);
        if (reward is TrackSkinRewardTemplate { trackSkin: { } skin })
            screens.RequestDialog<TrackSkinPreviewDialog>(
                dialog => dialog.Setup(TrackSkinPreviewDialog.PreviewSource.totaliserEvent, skin.genreLimits.FirstOrDefault(), skin));
        else if (!popup || !popup.CanShowReward(reward)) return;
        else if (progress.CanGetReward(reward)) popup.Setup(reward, progress.GetRewardAtIndex(rewardIndex), over);
        else popup.SetupForNotClaimable(reward, over);
    }
}
