namespace Kestrine.Rules.Player;

/// <summary>The state that the screens restore in the next session, on any of the player's devices.</summary>
public sealed class FrontendStateData
{
    public FrontendStateData(MyProfileTO profileTO)
    {
        Data = profileTO.frontendState ??= new(profileTO.Root);
        Data.shop ??= new(profileTO.Root);
    }

    public FrontendStateTO Data { get; set; }
    public ShopTO ShopState => Data.shop!;

    public BeatmapTemplate? SelectedBeatmap { get => Data.selectedBeatmap; set => Data.selectedBeatmap = value; }
    /// <summary>The screen at which the game continues after its start.</summary>
    public GameResumePoint ResumePoint { get => Data.resumePoint; set => Data.resumePoint = value; }

    public ShopItemHomescreenAlertTO? GetShopItemAlertTO(uint itemId) =>
        ShopState.homescreenAlerts.Find(alert => alert.shopItemId == itemId);

    public ShopItemHomescreenAlertTO? GetShopItemAlertTO(LegacyShopItem item) => GetShopItemAlertTO(item.GetTemplate()?.id ?? 0);

    public void Cmd_SetAlertShownTime(uint itemId, DateTime time)
    {
        if (GetShopItemAlertTO(itemId) is { } alert) alert.timeAlertLastShown = time;
        else ShopState.homescreenAlerts.Add(new(Data.Root) { shopItemId = itemId, timeAlertLastShown = time });
    }

    /// <summary><see cref="DateTime.MinValue"/> if there was no alert.</summary>
    public DateTime GetLastAlertShownTime(LegacyShopItem item) =>
        GetShopItemAlertTO(item)?.timeAlertLastShown ?? DateTime.MinValue;

    /// <summary>Removes the alerts of items that have left the shop.</summary>
    public void Cmd_ClearInvalidShopItemAlerts(IReadOnlyCollection<LegacyShopItem> activeShopItems) =>
        ShopState.homescreenAlerts.RemoveAll(alert => !activeShopItems.Any(item => item.GetTemplate()?.id == alert.shopItemId));

    public void Cmd_OnCheatSkipTime(TimeSpan amount)
    {
        foreach (var alert in ShopState.homescreenAlerts) alert.timeAlertLastShown -= amount;
    }
}
