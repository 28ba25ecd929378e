using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Quillon.Hosting.Performance;

namespace Kestrine.Screens.Shop;

/// <summary>
/// The content of the shop's page: all current offers. The page is rebuilt only if there are other offers than before. Otherwise, the
/// existing elements are updated.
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
    /// <summary>Explains why the shop's page is empty.</summary>
    [Authored] ShopStateElement? state = null;
    [Authored] FlowMotion? animateElementsIn = null;
    /// <summary>Played before the page is rebuilt.</summary>
    [Authored] FlowMotion? animateElementsOut = null;

    readonly List<ShopItemElement> elements = [];
    /// <summary>The sections of the shop's page. An entry is null if the section's template doesn't contain the component.</summary>
    readonly List<ShopScreenDynamicSectionElement?> sections = [];
    List<string> shownItems = [];
    bool needsRefreshing, isRefreshing;
    DateTime? nextChange;

    /// <summary>Raised before the shop's page is rebuilt because its offers have changed.</summary>
    public event Action? Rebuilding;
    /// <summary>Raised after the shop's page was updated, even if its offers haven't changed.</summary>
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
        // If the player got a song somewhere else, it is no longer for sale here. While an offer is being bought, the page isn't updated
        // until the rewards have been shown.
        songCollectionChanged.Add(change => needsRefreshing |= change.OwnedListChanged && !purchaseHandler.IsBuying, this);
        // Offers for real money have prices as soon as the store is ready.
        iapSystemInitialised.Add(_ => needsRefreshing = true, this);
        // The texts have to be translated into the new language.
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
        // Reset even if this refresh fails, so that the next one can start.
        finally { isRefreshing = false; }
    }

    IEnumerator ShowItems()
    {
        if (state) state.Refresh();
        if (!sectionContainer) yield break;

        var lists = FindItems();
        var adFreeSign = FindAdRemovalSign();
        List<string> items =
        [
            adFreeSign?.id ?? "",
            .. lists.SelectMany(static list =>
                list.Items.Select(static item => item.UniqueShopId).Prepend(list.GetCollectionInfo()!.ContainerAsset!.id)),
        ];

        if (items.SequenceEqual(shownItems))
        {
            var known = lists.SelectMany(static list => list.Items).ToDictionary(static item => item.UniqueShopId);
            foreach (var element in elements) element.Setup(known[element.Item!.UniqueShopId]);
            // The offers are the same, but their end may have changed.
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
            // Until the page is complete, no offers count as shown. So if the player leaves meanwhile, it is rebuilt when they return.
            shownItems = [];
            dailyGiftAd.OnShopOpened();
            Rebuilding?.Invoke();
            yield return AnimateOut();
            yield return Build(sectionContainer.Object, lists, templates, adFreeSign);
        }

        shownItems = items;
        Refreshed?.Invoke();
    }

    IEnumerator AnimateOut()
    {
        if (!animateElementsOut || sections.Count == 0) yield break;
        // The input is locked, since offers that are disappearing can't be bought any more.
        using var inputLock = eventBus.LockInteraction("Shop Element Refresh");
        try { yield return animateElementsOut.PlayCoroutine(SequenceEventActions.PlayFromStart); }
        // The elements are restored even if the player leaves during the animation.
        finally { if (animateElementsOut) animateElementsOut.RestoreToOriginalState(); }
    }

    /// <summary>Returns the page's sections with their offers, from top to bottom. Also determines when the offers change next.</summary>
    List<ShopItemList> FindItems()
    {
        nextChange = null;
        if (!buyingStatusChecker.IsShopEnabled()) return [];
        shopSystemUpdater.Update();
        if (shopSubSystems.NeedToUpdateSystems()) morvicClient.Execute(new UpdateShopSystems_MorvicAudit(gameConfig.Root));

        List<IShopItem> offers = [];
        using (new ProfilerHelper("ShopSubSystems.PopulateShopItemsInto")) shopSubSystems.PopulateShopItemsInto(offers);
        // The showdown's box isn't among the offers that the rules list, since it is also sold on the showdown's own screens.
        var showdownBox = leaderboardEventBundleBoxSystem.FindBuyableBox(
            userLiveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>()?.Template);
        if (showdownBox != null) offers.Add(showdownBox);

        var lists = shopSystem.GetCurrentShopItemAsCollection();
        HashSet<IShopItem> placed = [];
        foreach (var list in lists)
        {
            list.Items.Clear();
            // If an offer fits into several sections, only the first one shows it.
            list.Items.AddRange(list.LegacyItems.Concat(offers.Where(offer => list.Categories.Contains(offer.Category)))
                .Where(item => item.ShopItemPrefab != null && placed.Add(item)).OrderBy(static item => item.CategoryOrdering));
        }

        DateTime?[] changes = [shopSubSystems.GetTimeToRefreshShopItemList(), showdownBox?.ExpiryTime,
            shopSystem.HasNextNewShopItemDisplayTime() ? shopSystem.GetNextNewShopItemDisplayTime() : null];
        nextChange = changes.Min();
        // A change that is due may have to wait, for instance for the end of an ad. It is tried again after a second instead of in each
        // frame.
        if (nextChange <= kestrineTime.Timestamp) nextChange = kestrineTime.Timestamp.AddSeconds(1);

        return [.. lists.Where(static list => list.GetCollectionInfo() is { ContainerAsset: not null } info
            && (info.ShowEvenIfNoItems || list.Items.Count > 0))];
    }

    /// <summary>Returns the sign that tells players that any purchase removes the ads. Null if it shouldn't be shown.</summary>
    VantorAsset? FindAdRemovalSign() =>
        gameConfig.VideoAdsSettings is { ShowIAPRemovesNonSpenderAdsRequirement: { } condition, purchaseRemovesAdsShopItemAsset: { } sign }
            && buyingStatusChecker.IsShopEnabled() && requirements.IsRequirementsMet(condition) ? sign : null;

    /// <summary>
    /// Builds one section per frame, starting at the top, so that the player doesn't have to wait for sections that aren't visible yet.
    /// </summary>
    IEnumerator Build(SceneObject page, List<ShopItemList> lists, Dictionary<VantorAsset, SceneObject?> templates, VantorAsset? adFreeSign)
    {
        foreach (var section in page.Children.ToList()) section.Destroy();
        elements.Clear();
        sections.Clear();
        if (adFreeSign != null)
            yield return vantorFactory.InstantiateFromVantorAssetAsyncCoroutine<SceneObject>(adFreeSign, null, page);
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

        // If a template is missing, only the elements that need it are omitted.
        T? Make<T>(VantorAsset asset, SceneObject parent) where T : Component
        {
            if (templates[asset] is { } template && vantorFactory.InstantiateFromPrefab<T>(template, parent) is { } made) return made;
            Logger.WarnCh("Shop", $"The template {asset.id} has no {typeof(T).Name}.");
            return null;
        }
    }
}
