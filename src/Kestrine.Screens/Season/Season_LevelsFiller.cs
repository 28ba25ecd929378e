using Quillon.UI.Lists;
using Vantor.Animation;

namespace Kestrine.Screens.Season;

/// <summary>The list of the season's levels. All bonus levels share its last row.</summary>
public sealed class Season_LevelsFiller : TamberListFiller<Season_LevelsFiller_LevelRowItem, Season_LevelsFiller.Data>
{
    public sealed record Data(int LevelIndex, bool IsBonusLevel, bool IsLast, InteractionController Controller)
    {
        /// <summary>Whether the row shows any of the levels between the first and the last one, including both.</summary>
        public bool HasAnyOf(int first, int last) => LevelIndex <= last && (IsBonusLevel || LevelIndex >= first);
    }

    public interface InteractionController
    {
        /// <summary>
        /// The player's progress as the screen currently shows it. 3.5 is halfway between the levels with the indices 3 and 4.
        /// </summary>
        float ShownLevel { get; }
        int LastSeenLevelIndex { get; }
        void OnRewardSelected(Season_LevelRewardElement reward);
        void OnDetailsClicked(Season_LevelRewardElement reward);
        void OnSkipLevelClicked();
    }

    [Inject] readonly UserSeasons userSeasons = null!;

    /// <summary>
    /// Templates for rows with a song, for rows with a banner that displays the season's level, and for the row of all bonus levels. If one
    /// is null, the normal template is used.
    /// </summary>
    [Authored] Season_LevelsFiller_LevelRowItem? songRow = null, eliteBannerRow = null, bonusRow = null;

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var row in (Season_LevelsFiller_LevelRowItem?[])[songRow, eliteBannerRow, bonusRow])
            if (row) row.Object.Active = false;
    }

    protected override Season_LevelsFiller_LevelRowItem GetItemPrefab(int index)
    {
        var row = Configs[index];
        var reward = userSeasons.GetLevelAtIndex(Configs[index].LevelIndex)?.premiumReward;
        var own = row.IsBonusLevel ? bonusRow : reward switch
        {
            SeasonSongRewardTemplate => songRow,
            CallingCardRewardTemplate { callingCard.showsSeasonLevel: true } => eliteBannerRow,
            _ => null,
        };
        return own ? own : prefab!;
    }

    float GetHeight(int row) => GetItemPrefab(row).Rect.SizeDelta.Y;

    /// <summary>
    /// The exact height of the list. The base class only estimates it from the first visible row, but the row of the bonus levels is higher
    /// than the others.
    /// </summary>
    public override float ContentHeight => GetScrollHeight();

    /// <summary>Returns the distance from the top of the list to the middle of a row. Returns 0 if there is no such row.</summary>
    public float GetYPositionOfLevel(int row)
    {
        if (row < 0 || row >= Configs.Count) return 0;
        var scroll = GetFlowList();
        var place = scroll.PaddingTop + GetHeight(row) / 2;
        for (var i = 0; i < row; i++) place += GetHeight(i) + scroll.Spacing;
        return place;
    }

    public void Refresh(InteractionController controller)
    {
        List<Data> rows = [];
        var levels = userSeasons.ActivePassLevels.Length;
        var firstBonus = userSeasons.FirstBonusLevel - 1 ?? int.MaxValue;
        for (var i = 0; i < levels && i <= firstBonus; i++)
            rows.Add(new(i, i == firstBonus, i == levels - 1 || i == firstBonus, controller));
        Setup(rows);
        SetDirty();
    }

    public int GetRowOf(int levelIndex) => Math.Clamp(levelIndex, 0, Math.Max(0, Configs.Count - 1));

    /// <summary>Returns the row that shows a level. Null if that row isn't visible.</summary>
    public Season_LevelsFiller_LevelRowItem? GetLevelElement(int levelIndex)
    {
        foreach (var row in ActiveElements)
            if (row.Config?.HasAnyOf(levelIndex, levelIndex) == true) return row;
        return null;
    }

    /// <summary>Returns the last visible level. For the row of all bonus levels, this is the level whose rewards it shows.</summary>
    public int FindLastVisibleLevel()
    {
        var last = GetFlowList().CalculateHighestVisibleIndex();
        if (GetLevelElement(last) is not { } row) return last;
        // The last row counts only if its middle is visible, since its upper edge shows no rewards.
        Span<Vector3> window = stackalloc Vector3[4], corners = stackalloc Vector3[4];
        GetFlowList().Rect!.GetWorldCorners(window);
        row.Rect.GetWorldCorners(corners);
        return (corners[0].Y + corners[1].Y) / 2 < window[0].Y ? last - 1 : Math.Max(last, row.LevelOfRewards);
    }

    public void GoToLevel(int levelIndex)
    {
        Tweens.KillAll(this);
        GetFlowList().GoToListItem(GetRowOf(levelIndex), FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle);
    }

    /// <summary>Scrolls to a level, or to a position between two levels, without an animation.</summary>
    public void ShowPlace(float level)
    {
        if (Configs.Count > 0) ScrollTo(GetScrollPosition(level));
    }

    void ScrollTo(float position) =>
        GetFlowList().NormalizedPosition = GetFlowList().NormalizedPosition with { Y = position };

    /// <summary>Returns the scroll position at which a level is in the middle of the list. 1 is the top of the list.</summary>
    float GetScrollPosition(float level)
    {
        var row = GetRowOf((int)level);
        var next = GetYPositionOfLevel(Math.Min(row + 1, Configs.Count - 1));
        var place = float.Lerp(GetYPositionOfLevel(row), next, Math.Clamp(level - row, 0, 1)) - ViewportHeight / 2;
        return ScrollableHeight > 0 ? 1 - Math.Clamp(place / ScrollableHeight, 0, 1) : 1;
    }

    /// <param name="duration">How long the animation takes, in seconds.</param>
    public void ScrollToLevel(int levelIndex, float duration)
    {
        Tweens.KillAll(this);
        GetFlowList().StopMoving();
        var start = VerticalNormalizedPosition;
        // The target position is calculated in each frame, since it may change a little when new rows become visible.
        Tweens.To(static () => 0f, along => ScrollTo(float.Lerp(start, GetScrollPosition(levelIndex), along)), 1, duration)
            .SetEase(Ease.InOutCubic).SetOwner(this);
    }
}
