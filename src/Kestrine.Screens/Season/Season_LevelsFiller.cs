using Quillon.UI.Lists;

namespace Kestrine.Screens.Season;

/// <summary>The season's levels, one below the other. All bonus levels share the last row.</summary>
public sealed class Season_LevelsFiller : TamberListFiller<Season_LevelsFiller_LevelRowItem, Season_LevelsFiller.Data>
{
    public sealed record Data(int LevelIndex, bool IsBonusLevel, bool IsLast, InteractionController Controller);

    public interface InteractionController
    {
        /// <summary>How far the player has been seen to come: 3.5 is halfway from the level of index 3 to the next.</summary>
        float ShownLevel { get; }
        void OnRewardSelected(Season_LevelRewardElement reward);
        void OnSkipLevelClicked();
    }

    [Inject] readonly UserSeasons userSeasons = null!;

    public void Refresh(InteractionController controller)
    {
        List<Data> rows = [];
        var (levels, firstBonus) = (userSeasons.ActivePassLevels.Length, userSeasons.FirstBonusLevel - 1 ?? int.MaxValue);
        for (var i = 0; i < levels && i <= firstBonus; i++)
            rows.Add(new(i, i == firstBonus, i == levels - 1 || i == firstBonus, controller));
        Setup(rows);
        SetDirty();
    }

    public int GetRowOf(int levelIndex) => Math.Clamp(levelIndex, 0, Math.Max(0, Configs.Count - 1));

    public void GoToLevel(int levelIndex) =>
        GetFlowList().GoToListItem(GetRowOf(levelIndex), FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle);

    /// <summary>Brings any place on the way to the middle.</summary>
    public void ShowPlace(float level)
    {
        var scroll = GetFlowList();
        var place = scroll.Padding.Z
            + (Math.Min(level, Configs.Count - 1) + 0.5f) * (prefab!.Rect.Area.Size.Y + scroll.Spacing) - ViewportHeight / 2;
        scroll.NormalizedPosition =
            scroll.NormalizedPosition with { Y = ScrollableHeight > 0 ? 1 - Math.Clamp(place / ScrollableHeight, 0, 1) : 1 };
    }

    public void ScrollToLevel(int levelIndex, float duration) =>
        GetFlowList().ScrollToListItem(
            GetRowOf(levelIndex), FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle, scrollDelta: duration * 1000);
}
