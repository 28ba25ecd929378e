namespace Kestrine.Rules.Shop;

/// <summary>
/// All kinds of offers that the rules create, in a fixed order. Until the shop is unlocked, they are only notified of session starts.
/// </summary>
public sealed class ShopSubSystems
{
    [Inject] readonly ShopSettings shopSettings = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IMorvicDiContainer diContainer = null!;
    [Inject] readonly SystemsInstaller<IShopSubSystem> subSystemsInstaller = null!;
    [Inject] readonly ShopSubSystemRoosters shopRoosters = null!;

    bool isShopUnlocked;

    public IShopSubSystem[] Systems => subSystemsInstaller.GetSystems(diContainer);
    IShopSubSystem[] UnlockedSystems => IsShopUnlocked() ? Systems : [];

    /// <summary>Whether the shop is unlocked. Once it is, it stays unlocked.</summary>
    public bool IsShopUnlocked() => isShopUnlocked = isShopUnlocked || requirements.IsRequirementsMet(shopSettings.shopUnlockedRequirement);

    public void Cmd_OnSessionStarted()
    {
        List<IShopItem> items = [];
        var isUnlocked = IsShopUnlocked();
        foreach (var system in Systems)
        {
            system.Cmd_OnSessionStarted();
            if (isUnlocked) system.PopulateShopItemsInto(items);
        }
        shopRoosters.Cmd_SanitizeRoostersAndAlerts(items);
    }

    public void Cmd_OnSongUnlocked(BeatmapTemplate song)
    {
        foreach (var system in UnlockedSystems) system.Cmd_OnSongUnlocked(song);
    }

    public void Cmd_OnIAP(ShopItemTemplate item)
    {
        foreach (var system in UnlockedSystems) system.Cmd_OnIAP(item);
    }

    public void Cmd_OnNewVenueReached()
    {
        foreach (var system in UnlockedSystems) system.Cmd_OnNewVenueReached();
    }

    public void Cmd_RefreshAfterSongAllocation()
    {
        foreach (var system in UnlockedSystems) system.Cmd_RefreshAfterSongAllocation();
    }

    public void PopulateShopItemsInto(List<IShopItem> items)
    {
        foreach (var system in UnlockedSystems) system.PopulateShopItemsInto(items);
    }

    public DateTime? GetTimeToRefreshShopItemList() => UnlockedSystems.Min(system => system.GetTimeToRefreshShopItemList());

    /// <summary>Returns the alert to show: the first full-screen alert or, if there is none, the last bubble.</summary>
    public ShopAlertResult FindAlertToShowNow()
    {
        var found = ShopAlertResult.CreateBlank();
        foreach (var system in UnlockedSystems)
        {
            var alert = system.FindAlertToShowNow();
            if (!alert.Exists()) continue;
            if (alert.Type == ShopAlertType.FullScreen) return alert;
            found = alert;
        }
        return found;
    }

    public bool NeedToUpdateSystems() => Array.Exists(Systems, system => system.NeedsToUpdateSystem());

    public void Cmd_UpdateSystemsIfNecessary()
    {
        foreach (var system in Systems)
            if (system.NeedsToUpdateSystem()) system.Cmd_UpdateSystem();
    }
}
