using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Shop;

/// <summary>
/// A section of the shop. Below its title, it shows wide offers in rows of their own, and then all other offers, two per row. If the offers
/// change regularly, a countdown shows when this happens next.
/// </summary>
public sealed class ShopScreenDynamicSectionElement : UIElement
{
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? sectionTitle = null, sectionSubTitle = null;
    /// <summary>The parent of the subtitle. It is hidden if there is no subtitle.</summary>
    [Authored] SceneObject? sectionSubTitleContainer = null;
    [Authored] TimeLeftElement? timeToChange = null;
    /// <summary>
    /// The parent for a countdown whose template comes from the configuration. If null, that countdown gets the same parent as
    /// <see cref="timeToChange"/>.
    /// </summary>
    [Authored] SceneObject? timerDisplayContainer = null;
    /// <summary>The parents for wide offers and for all other offers. If there is only one of them, it is used for all offers.</summary>
    [Authored] UIRect? wideItems = null, items = null;

    ShopItemList? list;
    DateTime? nextChange;

    public bool HasRoomForItems => wideItems || items;

    public void Setup(ShopItemList list)
    {
        var info = list.GetCollectionInfo()!;
        ShowIfAny(sectionTitle, info.DisplayTitleLoc, staysEmpty: info.ShowRefreshDuration);
        ShowIfAny(sectionSubTitle, info.DisplaySubTitleLoc);
        GameObjectUtils.SetActiveIfExists(sectionSubTitleContainer, sectionSubTitle && info.DisplaySubTitleLoc != null);
        if (wideItems) wideItems.Object.Active = false;
        if (items) items.Object.Active = false;
        if (!HasRoomForItems) Logger.WarnCh("Shop", "No item container for dynamic section element.");
        SetList(list);
        if (info is not { ShowRefreshDuration: true, RefreshDurationAsset: { } own }) return;
        var place = timerDisplayContainer ? timerDisplayContainer
            : timeToChange ? timeToChange.Object.Parent
            : Object;
        vantorFactory.InstantiateFromVantorAssetAsync<TimeLeftElement>(own, UseOwnTimer, place);
    }

    /// <param name="staysEmpty">Whether the label remains visible without a text, since the countdown is in the same line.</param>
    static void ShowIfAny(TamberText? label, Translation? text, bool staysEmpty = false)
    {
        if (!label) return;
        if (text == null && staysEmpty) label.SetLocalisedText(" ");
        else label.SetLoc(text);
        label.Object.Active = text != null || staysEmpty;
    }

    /// <summary>Sets the list of offers for which the countdown is shown.</summary>
    public void SetList(ShopItemList list)
    {
        this.list = list;
        ShowNextChange();
    }

    /// <summary>Replaces the section's countdown with the one that the configuration defines.</summary>
    void UseOwnTimer(TimeLeftElement? own)
    {
        if (!this || !own) return;
        if (timeToChange) timeToChange.Object.Active = false;
        timeToChange = own;
        ShowNextChange();
    }

    public void Add(ShopItemElement element)
    {
        var row = wideItems && (element.IsWide || !items) ? wideItems : items!;
        row.Object.Active = true;
        element.Object.SetParent(row.Object, keepWorldPlacement: false);
    }

    protected override void OnUpdate()
    {
        if (nextChange <= kestrineTime.Timestamp) ShowNextChange();
    }

    void ShowNextChange()
    {
        nextChange = FindNextChange(list!, kestrineTime.Timestamp);
        if (timeToChange) timeToChange.Show(nextChange, "shop-changes-in");
    }

    internal static DateTime? FindNextChange(ShopItemList list, DateTime now)
    {
        if (list.GetCollectionInfo() is not { ShowRefreshDuration: true } info) return null;
        var soonest = info.RefreshDurationBasedOnSoonestItem
            ? list.Items.Where(item => item.ExpiryTime > now).Min(static item => item.ExpiryTime) : null;
        return soonest ?? FindNextCycle(now, info.RefreshDuration);
    }

    /// <summary>
    /// Returns when the next period begins. Periods are counted from the beginning of the year 1, so periods of one day begin at midnight.
    /// </summary>
    static DateTime? FindNextCycle(DateTime now, TimeSpan duration) =>
        duration <= TimeSpan.Zero ? null : new(now.Ticks - now.Ticks % duration.Ticks + duration.Ticks, now.Kind);
}
