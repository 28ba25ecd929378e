namespace Kestrine.Rules.Shop;

// When an item is on sale. Times that are passed to these methods don't include the time that a developer has skipped: the methods add it.
public sealed partial class ShopSystem
{
    DateTime GetShopTime(DateTime timeNowUnAdjusted) => timeNowUnAdjusted + userDebugData.GetDebugCheatSkipTimespan();

    /// <param name="isIapAndPurchasingNow">
    /// Whether the player is paying for the item in a store. Its requirements and end are then ignored, so that the purchase can be
    /// finished.
    /// </param>
    public bool CanBeShown(ShopItemTemplate? template, DateTime timeNowUnAdjusted, bool isIapAndPurchasingNow)
    {
        if (template == null || !ConsiderItemToBeShown(template)) return false;
        if (featureFlags.ShopItemsAbGroupsEnabled && !Settings.MatchesAbGroup(template)) return false;
        if (!isIapAndPurchasingNow && !requirements.IsRequirementsMet(template.ShowRequirements)) return false;
        return IsItsTime(template, timeNowUnAdjusted, isIapAndPurchasingNow);
    }

    bool IsItsTime(ShopItemTemplate template, DateTime timeNowUnAdjusted, bool hasNoEnd = false)
    {
        var now = GetShopTime(timeNowUnAdjusted);
        return now >= template.ShowBeginTime && (now < template.ShowEndTime || template.repeatsDaily || hasNoEnd);
    }

    public bool ConsiderItemToBeShown(ShopItemTemplate template) => !template.HideInShop;

    public bool ShouldAddNewItem(ShopItemTemplate? template, DateTime timeNow) =>
        !userShopItems.HasItem(template) && CanBeShown(template, timeNow, false);

    public bool CanPurchaseItem(LegacyShopItem? item, DateTime timeNow, bool isIAPAndPurchasingNow) =>
        CanPurchaseItemTemplate(item?.GetTemplate(), timeNow, isIAPAndPurchasingNow);

    public bool CanPurchaseItemTemplate(ShopItemTemplate? template, DateTime timeNow, bool isIapAndPurchasingNow) =>
        CanBeShown(template, timeNow, isIapAndPurchasingNow)
            && (!userShopItems.HasItem(template) || userShopItems.CanPurchaseItem(template));

    /// <summary>The earliest time at which the item's requirements can be met.</summary>
    public DateTime? GetShowTimeInRequirements(ShopItemTemplate? template) =>
        template?.ShowRequirements?.requirements.OfType<RequireTimeSinceProfileCreated>()
        .Where(item => item.comparer is ComparisonOperator.GreaterThan or ComparisonOperator.GreaterThanOrEqual)
        .Select(item => (DateTime?)(playerData.ProfileCreationTime + item.durationSinceProfileCreation)).FirstOrDefault();

    /// <summary>The latest time at which the item's requirements can be met.</summary>
    public DateTime? GetHideTimeInRequirements(ShopItemTemplate? template) =>
        template?.ShowRequirements?.requirements.Select(item => item switch
    {
        RequireTimeSinceProfileCreated { comparer: ComparisonOperator.LessThan or ComparisonOperator.LessThanOrEqual } age =>
            playerData.ProfileCreationTime + age.durationSinceProfileCreation,
        RequireTimeInCurrentVenue { comparer: ComparisonOperator.LessThan or ComparisonOperator.LessThanOrEqual } stay =>
            userStarMilestones.CurrentVenueReachedTime + stay.duration,
        _ => (DateTime?)null,
    }).FirstOrDefault(hideTime => hideTime != null);

    public DateTime GetShowEndTime(ShopItemTemplate template)
    {
        // An item that returns every day needs no end date.
        var end = template.repeatsDaily ? GetDailyBoundary(template, time.Timestamp) : template.ShowEndTime;
        return GetHideTimeInRequirements(template) is { } hideTime && hideTime < end ? hideTime : end;
    }

    /// <summary>Returns when the current day of a daily item ends. At the exact boundary, this is the given time.</summary>
    public static DateTime GetDailyBoundary(ShopItemTemplate template, DateTime shopTime) =>
        template.ShowBeginTime.AddDays(Math.Ceiling((shopTime - template.ShowBeginTime).TotalDays));

    /// <summary>Returns the number of the daily item's current day. Each day begins at the time of day of <c>ShowBeginTime</c>.</summary>
    static double GetDay(ShopItemTemplate template, DateTime shopTime) => Math.Floor((shopTime - template.ShowBeginTime).TotalDays);

    /// <summary>
    /// Calculates when the next item appears, disappears or becomes available for another day. The client refreshes the shop at that time.
    /// </summary>
    public void Cmd_CalculateNextNewShopItemDisplayTime(DateTime timeNowUnAdjusted, ShopItemIterator? candidates = null)
    {
        var now = GetShopTime(timeNowUnAdjusted);
        nextNewShopItemDisplayTime = (candidates ?? GetShopItemIterator()).ShopItems.Where(ConsiderItemToBeShown).SelectMany(GetChangeTimes)
            .Where(change => change >= now).Min();

        DateTime?[] GetChangeTimes(ShopItemTemplate template)
        {
            if (!userShopItems.HasItem(template)) return [template.ShowBeginTime, GetShowTimeInRequirements(template)];
            return [template.ShowEndTime, GetHideTimeInRequirements(template), template.repeatsDaily ? GetNextDay(template) : null];
        }

        DateTime GetNextDay(ShopItemTemplate template) => template.ShowBeginTime.AddDays(GetDay(template, now) + 1);
    }

    public bool HasNextNewShopItemDisplayTime() => nextNewShopItemDisplayTime != null;
    public DateTime GetNextNewShopItemDisplayTime() => nextNewShopItemDisplayTime ?? DateTime.MaxValue;

    public bool HasShopItemAlertToShow() => GetShopItemsWithAlertsToShow().Count > 0;

    /// <summary>Returns the items that the home screen should announce: new ones, and those that end soon.</summary>
    public List<LegacyShopItem> GetShopItemsWithAlertsToShow()
    {
        var now = time.TimestampWithoutCheatTime;
        return GetCurrentShopItems().FindAll(item =>
        {
            if (item.GetTemplate() is not ({ showOnHomescreenDialog: true } or { showOnHomescreenBubble: true })) return false;
            var end = item.GetShowEndTimeWithCheatTimeSkip();
            if (!item.WithinMaxPurchases() || now >= end) return false;
            var last = frontendStateData.GetLastAlertShownTime(item);
            return IsDue(end - Settings.TimeBeforeItemEndToShowOnHomescreen) || IsDue(item.GetShowBeginTime());

            bool IsDue(DateTime alertTime) => last < alertTime && now >= alertTime;
        });
    }
}
