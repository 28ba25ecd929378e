/*
 * Holds shop item and season details side by side, each group set as a whole by its own Add
 * method.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>The source of a reward, collected before its transaction exists.</summary>
public sealed class TransactionSourceData
{
    public ShopItemTemplate? ShopItemTemplate { get; private set; }
    public string? ShopItemTitle { get; private set; }
    public string? ShopItemSubtitle { get; private set; }
    public LiveOpsSeasonTemplate? Season { get; private set; }
    public LiveOpsSeasonLevel? SeasonLevel { get; private set; }
    public int SeasonLevelIndex { get; private set; }

    public bool HasSeasonSourceData => Season != null;

    public void AddShopItemSourceData(ShopItemTemplate? template, string? title, string? subtitle)
    {
        // Without a template, the details from an earlier call stay.
        if (template == null) return;
        ShopItemTemplate = template;
        ShopItemTitle = title;
        ShopItemSubtitle = subtitle;
    }

    /// <summary>
    /// Unlike the shop item method, this one also takes over null: a null season replaces the
    /// earlier one and makes HasSeasonSourceData false.
    /// </summary>
    public void AddSeasonData(LiveOpsSeasonTemplate? activeSeason, LiveOpsSeasonLevel? level, int seasonLevelIndex)
    {
        Season = activeSeason;
        SeasonLevel = level;
        SeasonLevelIndex = seasonLevelIndex;
    }
}
