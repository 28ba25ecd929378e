using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Quillon.Hosting.Performance;

namespace Kestrine.Screens.Shop;

/// <summary>
/// The shop's page, with the offers that are on sale now. It is only rebuilt for other offers; otherwise, the existing elements are
/// updated.
/// </summary>
public sealed class ShopScreenDynamicContentElement : UIElement
{
    [Inject] readonly ShopSystemUpdater shopSystemUpdater = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly ShopSubSystems shopSubSystems = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly LeaderboardEventBundleBoxSystem leaderboardEventBundleBoxSystem = null!;
    [Inject] readonly BuyingStatusChecker buyingStatusChecker = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly ShopItemPurchaseHandlerV2 purchaseHandler = null!;
    [Inject] readonly Signal<ShopSystemItemsUpdatedEvent> shopSystemUpdated = null!;
    [Inject] readonly Signal<ShopContentsRequiresRefreshEvent> contentsRequiresRefresh = null!;
    [Inject] readonly Signal<SongCollectionDataChanged> songCollectionChanged = null!;
    [Inject] readonly Signal<IAPSystemInitialisedEvent> iapSystemInitialised = null!;
    [Inject] readonly Signal<LocalisationChangedEvent> localisationChanged = null!;

    [Authored] UIRect? sectionContainer = null;
    /// <summary>Says why the page is empty.</summary>
    [Authored] ShopStateElement? state = null;
    [Authored] FlowMotion? animateElementsIn = null;
    /// <summary>Played before the page is rebuilt with other offers.</summary>
    [Authored] FlowMotion? animateElementsOut = null;

    readonly List<ShopItemElement> elements = [];
    /// <summary>The page's sections. Null for one whose template has no section component.</summary>
    readonly List<ShopScreenDynamicSectionElement?> sections = [];
    List<string> shownItems = [];
    bool needsRefreshing, isRefreshing;
    DateTime? nextChange;

    /// <summary>Raised before the page is rebuilt with other offers.</summary>
    public event Action? Rebuilding;
    /// <summary>Raised when the page is up to date, even if its offers are the same.</summary>
    public event Action? Refreshed;

    public IReadOnlyList<ShopItemElement> Elements => elements;
    public bool IsFinishedInitialising => !isRefreshing && !needsRefreshing;

    protected override void OnStarted()
    {
        shopSystemUpdated.Add(update =>
        {
            Logger.InfoCh("Shop", "ShopSystem updated.");
            LogItems("Items Added:", " +", update.ItemsAdded);
            LogItems("Items Removed:", " -", update.ItemsRemoved);
            needsRefreshing = true;
        }, this);
        contentsRequiresRefresh.Add(_ => needsRefreshing = true, this);
        // A song that the player got elsewhere is no longer for sale. An offer that is being bought stays until its coins have flown.
        songCollectionChanged.Add(change => needsRefreshing |= change.OwnedListChanged && !purchaseHandler.IsBuying, this);
        // Offers for real money get their price only now.
        iapSystemInitialised.Add(_ => needsRefreshing = true, this);
        // The offers' texts have to be translated anew.
        localisationChanged.Add(_ => needsRefreshing = true, this);
    }

    static void LogItems(string heading, string sign, List<LegacyShopItem>? items)
    {
        Logger.InfoCh("Shop", heading);
        foreach (var item in items ?? []) Logger.InfoCh("Shop", sign, item.GetTemplate()?.idLabel);
    }

    protected override void OnEnabled()
    {
        needsRefreshing = true;
        isRefreshing = false;
        dailyGiftAd.OnShopOpened();
    }

    protected override void OnUpdate()
    {
        if (isRefreshing || !needsRefreshing && !(kestrineTime.Timestamp > nextChange)) return;
        needsRefreshing = false;
        StartRoutine(Refresh());
    }

    IEnumerator Refresh()
    {
        isRefreshing = true;
        try { yield return ShowItems(); }
        // If this refresh fails, the next one is tried all the same.
        finally { isRefreshing = false; }
    }

    IEnumerator ShowItems()
    {
        if (state) state.Refresh();
        if (!sectionContainer) yield break;

        var lists = FindItems();
        var wayOutOfAds = FindWayOutOfAds();
        List<string> items =
        [
            wayOutOfAds?.id ?? "",
            .. lists.SelectMany(static list =>
                list.Items.Select(static item => item.UniqueShopId).Prepend(list.GetCollectionInfo()!.ContainerAsset!.id)),
        ];

        if (items.SequenceEqual(shownItems))
        {
            var known = lists.SelectMany(static list => list.Items).ToDictionary(static item => item.UniqueShopId);
            foreach (var element in elements) element.Setup(known[element.Item!.UniqueShopId]);
            // The same offers may have got more time.
            foreach (var (section, list) in sections.Zip(lists))
                if (section) section.SetList(list);
        }
        else
        {
            Dictionary<VantorAsset, SceneObject?> templates = [];
            foreach (var asset in lists.Select(static list => list.GetCollectionInfo()!.ContainerAsset!)
                .Concat(lists.SelectMany(static list => list.Items).Select(static item => item.ShopItemPrefab!)))
                if (!templates.ContainsKey(asset))
                    yield return vantorFactory.LoadAsyncCoroutine<Template>(
                        asset, template => templates[asset] = template ? template.Original : null);
            // If the player leaves while the page is being rebuilt, it is rebuilt again when they return.
            shownItems = [];
            dailyGiftAd.OnShopOpened();
            Rebuilding?.Invoke();
            yield return AnimateOut();
            yield return Build(sectionContainer.Object, lists, templates, wayOutOfAds);
        }

        shownItems = items;
        Refreshed?.Invoke();
    }

    IEnumerator AnimateOut()
    {
        if (!animateElementsOut || sections.Count == 0) yield break;
        // Offers that are being animated out can't be bought any more.
        using var inputLock = eventBus.LockInteraction("Shop Element Refresh");
        try { yield return animateElementsOut.PlayCoroutine(SequenceEventActions.PlayFromStart); }
        // Elements are restored even if the player leaves meanwhile.
        finally { if (animateElementsOut) animateElementsOut.RestoreToOriginalState(); }
    }

    /// <summary>What the page shows, from top to bottom.</summary>
    List<ShopItemList> FindItems()
    {
        nextChange = null;
        if (!buyingStatusChecker.IsShopEnabled()) return [];
        shopSystemUpdater.Update();
        if (shopSubSystems.NeedToUpdateSystems()) morvicClient.Execute(new UpdateShopSystems_MorvicAudit(gameConfig.Root));

        List<IShopItem> offers = [];
        using (new ProfilerHelper("ShopSubSystems.PopulateShopItemsInto")) shopSubSystems.PopulateShopItemsInto(offers);
        // The rules don't list the showdown's box, since the showdown's own screens sell it, too.
        var showdownBox = leaderboardEventBundleBoxSystem.FindBuyableBox(
            userLiveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>()?.Template);
        if (showdownBox != null) offers.Add(showdownBox);

        var lists = shopSystem.GetCurrentShopItemAsCollection();
        HashSet<IShopItem> placed = [];
        foreach (var list in lists)
        {
            list.Items.Clear();
            // Of several sections for the same offers, the first one has them.
            list.Items.AddRange(list.LegacyItems.Concat(offers.Where(offer => list.Categories.Contains(offer.Category)))
                .Where(item => item.ShopItemPrefab != null && placed.Add(item)).OrderBy(static item => item.CategoryOrdering));
        }

        DateTime?[] changes = [shopSubSystems.GetTimeToRefreshShopItemList(), showdownBox?.ExpiryTime,
            shopSystem.HasNextNewShopItemDisplayTime() ? shopSystem.GetNextNewShopItemDisplayTime() : null];
        nextChange = changes.Min();
        // A change that is due but has to wait, for example for an ad, is tried again after a second, not in every frame.
        if (nextChange <= kestrineTime.Timestamp) nextChange = kestrineTime.Timestamp.AddSeconds(1);

        return [.. lists.Where(static list => list.GetCollectionInfo() is { ContainerAsset: not null } info
            && (info.ShowEvenIfNoItems || list.Items.Count > 0))];
    }

    /// <summary>Returns the sign which tells players that any purchase removes the ads. Null if it isn't to be shown.</summary>
    VantorAsset? FindWayOutOfAds() =>
        gameConfig.VideoAdsSettings is { ShowIAPRemovesNonSpenderAdsRequirement: { } condition, purchaseRemovesAdsShopItemAsset: { } sign }
            && buyingStatusChecker.IsShopEnabled() && requirements.IsRequirementsMet(condition) ? sign : null;

    /// <summary>Builds one section per frame, from the top, so that sections out of sight don't delay the page.</summary>
    IEnumerator Build(SceneObject page, List<ShopItemList> lists, Dictionary<VantorAsset, SceneObject?> templates, VantorAsset? wayOutOfAds)
    {
        foreach (var section in page.Children.ToList()) section.Destroy();
        elements.Clear();
        sections.Clear();
        if (wayOutOfAds != null)
            yield return vantorFactory.InstantiateFromVantorAssetAsyncCoroutine<SceneObject>(wayOutOfAds, null, page);
        foreach (var list in lists)
        {
            var info = list.GetCollectionInfo()!;
            var section = Make<ShopScreenDynamicSectionElement>(info.ContainerAsset!, page);
            sections.Add(section);
            if (!section) continue;
            section.Setup(list);
            foreach (var item in section.HasRoomForItems ? list.Items : [])
            {
                if (Make<ShopItemElement>(item.ShopItemPrefab!, section.Object) is not { } element) continue;
                section.Add(element);
                element.Setup(item);
                elements.Add(element);
            }
            if (animateElementsIn && list == lists[0]) animateElementsIn.PlayFromStart();
            yield return null;
        }

        // If a template is missing, only its own element is left out.
        T? Make<T>(VantorAsset asset, SceneObject parent) where T : Component
        {
            if (templates[asset] is { } template && vantorFactory.InstantiateFromPrefab<T>(template, parent) is { } made) return made;
            Logger.WarnCh("Shop", $"The template {asset.id} has no {typeof(T).Name}.");
            return null;
        }
    }
}
