/*
 * Presents one live bundle as a shop item and prepares the data with which it is bought. One of
 * the public Setup methods has to run first, because most properties read the Template or
 * PurchaseDataWrapper that it fills in. Both lead to the private Setup, which differs only in the
 * shop id and in whether a data set supplies the price. Prefabs are then chosen by the type of the
 * template.
 */
namespace Kestrine.Rules.Shop;

/// <summary>
/// A bundle on sale. If a bundle's content depends on how many songs the player can still win, there is an item for each possible content,
/// but only one of them can be bought.
/// </summary>
public sealed class LiveOpsBundleShopItem : IShopItem
{
    [Inject] readonly LiveOpsBundleSettings settings = null!;
    [Inject] readonly LiveOpsBundleConfig liveOpsBundleConfig = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly KestrineTime time = null!;

    public BaseLiveOpsBundleTemplate Template { get; private set; } = null!;
    public ShopPurchaseDataWrapper PurchaseDataWrapper { get; private set; } = new();
    public string UniqueShopId { get; private set; } = "";

    public ShopCategoryTemplate? Category => settings.defaultShopCategory;
    /// <summary>
    /// A larger sortOrder gives a smaller result: with an offset of 100 and 5 bundles, sortOrder 2
    /// gives 103 and sortOrder 3 gives 102.
    /// </summary>
    public int CategoryOrdering => settings.categorySortOffset + liveOpsBundleConfig.LiveOpsBundles.Length - Template.sortOrder;
    /// <summary>
    /// Worked out again at each read, so for a bundle in a group it follows the group's current
    /// round.
    /// </summary>
    public DateTime? ExpiryTime => LiveOpsBundleUtils.GetEndTime(Template, liveOpsBundleConfig, time);
    public bool RoosteringEnabled => settings.addToShopRoosters;

    public VantorAsset? ShopItemPrefab => FindTile(Template, settings);

    /// <summary>
    /// Returns the UI template that shows this kind of bundle in the shop. If it is null, the shop leaves the bundle out.
    /// </summary>
    public static VantorAsset? FindTile(BaseLiveOpsBundleTemplate bundle, LiveOpsBundleSettings settings) => bundle switch
    {
        CuratedLiveOpsBundleTemplate => settings.curatedBundlePrefab,
        CardsLiveOpsBundleTemplate => settings.cardsBundlePrefab,
        DynamicGachaLiveOpsBundleTemplate => settings.dynamicGachaBundlePrefab,
        GenericLiveOpsBundleTemplate => settings.genericBundlePrefab,
        _ => null,
    };

    /// <summary>
    /// Cards and generic bundles have no details dialog and give null, so callers have to allow for
    /// that.
    /// </summary>
    public VantorAsset? ShopDetailsDialogPrefab => Template switch
    {
        CuratedLiveOpsBundleTemplate => settings.curatedBundleDetailsPrefab,
        DynamicGachaLiveOpsBundleTemplate => settings.dynamicGachaBundleDetailsPrefab,
        _ => null,
    };

    public VantorAsset? HomeScreenFullDialogPrefab => Template switch
    {
        CuratedLiveOpsBundleTemplate => settings.curatedBundleFullScreenDialogPrefab,
        CardsLiveOpsBundleTemplate => settings.cardsBundleFullScreenDialogPrefab,
        DynamicGachaLiveOpsBundleTemplate => settings.dynamicGachaBundleFullScreenDialogPrefab,
        GenericLiveOpsBundleTemplate => settings.genericBundleFullScreenDialogPrefab,
        _ => null,
    };

    public bool IsPurchaseInProgress => userPurchasing.IsTrackingPurchase(PurchaseDataWrapper.IAPPurchaseData);
    public LiveOpsDynamicGachaBundleDataSetCollection? DynamicGachaBundleDataSetCollection =>
        (Template as DynamicGachaLiveOpsBundleTemplate)?.dataSets;
    public LiveOpsDynamicGachaBundleDataSet? DynamicGachaBundleDataSet =>
        (PurchaseDataWrapper.Payload as LiveOpsBundlePurchaseDataPayload)?.liveOpsDynamicGachaBundleDataSet;

    /// <summary>
    /// A dynamic bundle is logged as an error but still set up, without a data set and with the
    /// template's own price.
    /// </summary>
    public void Setup(BaseLiveOpsBundleTemplate template)
    {
        if (template is DynamicGachaLiveOpsBundleTemplate)
            Logger.ErrorCh(LiveOpsBundlesSystem.Channel, ErrorCodes.LiveOpsBundleWrongMethodCalled,
                "Calling the standard method with a dynamic bundle - call the other setup");
        Setup(template, $"liveops-bundle-{template.id}", null);
    }

    /// <summary>
    /// The index is part of the id, which keeps the items of one bundle apart: template 7 with
    /// index 2 gives "liveops-bundle-7-dynamicGachaDataSet-2". Reordering the data sets therefore
    /// changes which id stands for which content. An index outside the array throws.
    /// </summary>
    public void Setup(DynamicGachaLiveOpsBundleTemplate template, int dataSetIndex) =>
        Setup(template, $"liveops-bundle-{template.id}-dynamicGachaDataSet-{dataSetIndex}", template.dataSets?.dataSets[dataSetIndex]);

    void Setup(BaseLiveOpsBundleTemplate template, string uniqueShopId, LiveOpsDynamicGachaBundleDataSet? dataSet)
    {
        // A second call is only logged; it goes on to replace the template, the id and the
        // purchase data.
        if (Template != null)
            Logger.ErrorCh(LiveOpsBundlesSystem.Channel, ErrorCodes.LiveOpsBundleAlreadySetupShopItem,
                "Already called Setup() on LiveOpsBundleShopItem. Just call setup once.");

        Template = template;
        UniqueShopId = uniqueShopId;

        var purchaseId = $"{uniqueShopId}-{template.idLabel}";
        // A data set's price is used even if it is null; there is no fallback to the template's
        // price.
        var price = dataSet == null ? template.pricePoint : dataSet.price;
        PurchaseDataWrapper = new();
        // The payload carries the data set, from which DynamicGachaBundleDataSet reads it back.
        // The end time in the tracking data is fixed here, unlike ExpiryTime.
        PurchaseDataWrapper.Setup(purchaseId, price, new LiveOpsBundlePurchaseDataPayload(template.Root)
        {
            liveOpsBundle = template, liveOpsDynamicGachaBundleDataSet = dataSet,
            trackingData = new(template.Root)
            {
                rewardSource = RewardSource.LiveOpsBundle, analyticsIAPProductId = purchaseId,
                analyticsIAPBundleEndTime = LiveOpsBundleUtils.GetEndTime(template, liveOpsBundleConfig, time),
            },
        });
    }
}
