namespace Kestrine.Rules.Shop;

/// <summary>
/// Offers a few themed boxes, different ones in each cycle. They are drawn with the player's own seed from the boxes that have enough songs
/// left to win. A box stays on offer until the cycle ends, or until it has too few songs left.
/// </summary>
public sealed class ThemedBoxesShopSystem : IShopSubSystem
{
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly UserThemedBoxProfile themedBoxProfile = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ShopThemeBoxSettings settings = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly BeatmapFilterSystem beatmapFilterSystem = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    /// <summary>Cached for one command, since any command may change which songs the player owns or which boxes they may see.</summary>
    ThemedBoxShopItem[]? cachedBoxes;
    DateTime cachedAt;

    public long GetRotationCycleNow() => settings.cycleSettings.GetRotationCycleForTime(kestrineTime.Timestamp);

    public ThemedBoxShopItem[] GetShopItemsNow()
    {
        if (!featureFlags.ThemedBoxesEnabled) return [];
        if (cachedBoxes != null && cachedAt == kestrineTime.Timestamp) return cachedBoxes;
        cachedAt = kestrineTime.Timestamp;
        return cachedBoxes = GenerateShopItemsForRotationCycle(GetRotationCycleNow());
    }

    public void InvalidateCache() => cachedBoxes = null;

    public ThemedBoxShopItem[] GenerateShopItemsForRotationCycle(long rotationCycle)
    {
        if (settings is not { cycleSettings: { durationMsecs: > 0 } cycleSettings, pickCount: > 0 }) return [];
        var candidates = gameConfig.ShopThemedBoxes.Where(box => box.pickCount > 0).ToList();
        var random = MorvicRandom.CreateFromLong(playerData.ProfileCreationTime.ToUnixMs() + rotationCycle * 317);
        var boxes = themedBoxProfile.Data.Boxes.FindAll(box =>
            rotationCycle == themedBoxProfile.Data.cycle && box != null && HasEnoughSongsToGiveFrom(box));
        candidates.RemoveAll(boxes.Contains);
        while (candidates.Count > 0 && boxes.Count < settings.pickCount)
        {
            var box = candidates[random.Range(0, candidates.Count)];
            candidates.Remove(box);
            if (requirements.IsRequirementsMet(box.requirements) && HasEnoughSongsToGiveFrom(box)) boxes.Add(box);
        }

        var expiry = cycleSettings.GetStartTimeForCycle(rotationCycle + 1);
        List<ThemedBoxShopItem> offers = [];
        foreach (var box in boxes) CreateAndAddOffer(box, expiry, offers);
        return [.. offers];
    }

    public ThemedBoxShopItem CreateAndAddOffer(ShopThemedBoxTemplate box, DateTime expiryTime, List<ThemedBoxShopItem> resultList)
    {
        ThemedBoxShopItem offer = new(box, settings) { ExpiryTime = expiryTime, CategoryOrdering = resultList.Count + 1 };
        resultList.Add(offer);
        return offer;
    }

    public bool HasEnoughSongsToGiveFrom(ShopThemedBoxTemplate box) =>
        GetEligibleBeatmapsInBundle(box).Take(Math.Max(1, box.pickCount)).Count() >= Math.Max(1, box.pickCount);

    public IEnumerable<BeatmapTemplate> GetAllBeatmapsInBundle(ShopThemedBoxTemplate box) =>
        beatmapFilterSystem.GetFilteredPool(box.songPool, box.filters);

    /// <summary>The box's songs that the player can still win.</summary>
    public IEnumerable<BeatmapTemplate> GetEligibleBeatmapsInBundle(ShopThemedBoxTemplate box) =>
        beatmapFilterSystem.WhereNotOwnedNorReserved(GetAllBeatmapsInBundle(box));

    public bool NeedToRefreshProfileCachedData() =>
        featureFlags.ThemedBoxesEnabled && !themedBoxProfile.IsCachedDataTheSame(GetRotationCycleNow(), GetShopItemsNow());

    public void Cmd_CacheProfileData()
    {
        if (!featureFlags.ThemedBoxesEnabled) return;
        // This must come first: it reads the stored boxes, which are replaced below.
        var offers = GetShopItemsNow();
        themedBoxProfile.Data.cycle = GetRotationCycleNow();
        themedBoxProfile.Data.Boxes = [.. offers.Select(offer => offer.Template)];
    }

    /// <summary>Returns a box on sale that may contain the song.</summary>
    public ThemedBoxShopItem? FindBuyableBoxForBeatmap(BeatmapTemplate? beatmap) => beatmap == null ? null
        : Array.Find(GetShopItemsNow(), offer => GetAllBeatmapsInBundle(offer.Template).Any(other => other.id == beatmap.id));

    public void Cmd_OnSessionStarted() => Cmd_CacheProfileData();
    public void Cmd_OnSongUnlocked(BeatmapTemplate beatmap) => InvalidateCache();
    public bool NeedsToUpdateSystem() => NeedToRefreshProfileCachedData();
    public void Cmd_UpdateSystem() => Cmd_CacheProfileData();
    public void PopulateShopItemsInto(List<IShopItem> items) => items.AddRange(GetShopItemsNow());
    public DateTime? GetTimeToRefreshShopItemList() => GetShopItemsNow().Min(offer => offer.ExpiryTime);
}

/// <summary>A themed box on sale. It is bought with a command of its own.</summary>
public sealed class ThemedBoxShopItem(ShopThemedBoxTemplate template, ShopThemeBoxSettings settings) : IShopItem
{
    public ShopThemedBoxTemplate Template { get; } = template;
    public string UniqueShopId { get; set; } = $"theme-box-{template.id}";
    public DateTime? ExpiryTime { get; set; }
    public int CategoryOrdering { get; set; }
    public ShopCategoryTemplate? Category => settings.category;
    public VantorAsset? ShopItemPrefab => settings.shopItemPrefab;
    public bool RoosteringEnabled => false;
    public ShopPurchaseDataWrapper? PurchaseDataWrapper => null;
}
