using Quillon.UI.Lists;
using Vantor.Animation;

namespace Kestrine.Screens.Season;

/// <summary>The season's levels, one below the other. All bonus levels share the last row.</summary>
public sealed class Season_LevelsFiller : TamberListFiller<Season_LevelsFiller_LevelRowItem, Season_LevelsFiller.Data>
{
    public sealed record Data(int LevelIndex, bool IsBonusLevel, bool IsLast, InteractionController Controller)
    {
        /// <summary>Whether the row stands for one of the levels from the first to the last.</summary>
        public bool HasAnyOf(int first, int last) => LevelIndex <= last && (IsBonusLevel || LevelIndex >= first);
    }

    public interface InteractionController
    {
        /// <summary>The player's progress as the screen shows it: 3.5 is halfway from the level of index 3 to the next.</summary>
        float ShownLevel { get; }
        int LastSeenLevelIndex { get; }
        void OnRewardSelected(Season_LevelRewardElement reward);
        void OnDetailsClicked(Season_LevelRewardElement reward);
        void OnSkipLevelClicked();
    }

    [Inject] readonly UserSeasons userSeasons = null!;

    /// <summary>
    /// Templates for rows with a song, with a banner that shows the season's level, and with all bonus levels. Null for the usual one.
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
    /// The list itself only estimates the height from the first visible row, which may be the tall one of the bonus levels.
    /// </summary>
    public override float ContentHeight => GetScrollHeight();

    /// <summary>From the top of the list to the middle of a row; 0 for one that isn't there.</summary>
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

    /// <summary>Null while its row is out of sight.</summary>
    public Season_LevelsFiller_LevelRowItem? GetLevelElement(int levelIndex)
    {
        foreach (var row in ActiveElements)
            if (row.Config?.HasAnyOf(levelIndex, levelIndex) == true) return row;
        return null;
    }

    /// <summary>The row of all bonus levels counts as the level whose rewards it shows.</summary>
    public int FindDeepestLevelInSight()
    {
        var last = GetFlowList().CalculateHighestVisibleIndex();
        if (GetLevelElement(last) is not { } row) return last;
        // A row only counts once its middle is visible, since its upper edge shows no rewards.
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

    /// <summary>Scrolls, without an animation, to a level or to a place between two levels.</summary>
    public void ShowPlace(float level)
    {
        if (Configs.Count > 0) ScrollTo(GetScrollPosition(level));
    }

    void ScrollTo(float position) =>
        GetFlowList().NormalizedPosition = GetFlowList().NormalizedPosition with { Y = position };

    /// <summary>Returns the scroll position that has a level in the middle; 1 is the top.</summary>
    float GetScrollPosition(float level)
    {
        var row = GetRowOf((int)level);
        var next = GetYPositionOfLevel(Math.Min(row + 1, Configs.Count - 1));
        var place = float.Lerp(GetYPositionOfLevel(row), next, Math.Clamp(level - row, 0, 1)) - ViewportHeight / 2;
        return ScrollableHeight > 0 ? 1 - Math.Clamp(place / ScrollableHeight, 0, 1) : 1;
    }

    /// <param name="duration">In seconds.</param>
    public void ScrollToLevel(int levelIndex, float duration)
    {
        Tweens.KillAll(this);
        GetFlowList().StopMoving();
        var start = VerticalNormalizedPosition;
        // The target is computed in every frame: rows that come into sight for the first time may change it a little.
        Tweens.To(static () => 0f, along => ScrollTo(float.Lerp(start, GetScrollPosition(levelIndex), along)), 1, duration)
            .SetEase(Ease.InOutCubic).SetOwner(this);
    }
}
