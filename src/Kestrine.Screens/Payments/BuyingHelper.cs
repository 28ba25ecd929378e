using System.Collections;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Payments;

/// <summary>Whether the player can pay. Whoever sells something asks here first, so that all say the same when it isn't enough.</summary>
public sealed class BuyingHelper
{
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject(Optional = true)] readonly GemProviders? gemProviders = null;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    /// <summary>False where there is no price.</summary>
    public bool CanAfford(CurrencyAmountTO? cost) => cost != null && CanAfford(cost.currency, cost.amount);
    public bool CanAfford(CurrencyDefinition? currency, int amount) =>
        currency != null && amount != 0 && userCurrencies.CanAfford(currency, amount);

    /// <summary>Whoever lacks some of it can buy it at once, for money.</summary>
    public bool CanOffer(CurrencyDefinition? currency) => featureFlags.NotEnoughGemsShowIAPPopup
        && currency == gameConfig.CommonCurrencies.HardCurrency && gemProviders?.SortedByAmount.Count > 0;

    public bool CanAffordOrShowDialog(CurrencyAmountTO? cost, IAPTrafficSource trafficSource, Action<bool>? onBack = null) =>
        cost?.currency is not { } currency || CanAffordOrShowDialog(currency, cost.amount, trafficSource, onBack);

    /// <summary>
    /// Tells the player what is missing. Gems can be had at once, where a store sells them; to buy them isn't yet to spend them, so
    /// the answer is false all the same, and the player presses again.
    /// </summary>
    /// <param name="onBack">The player is back from the gems on offer; true when they have enough now.</param>
    public bool CanAffordOrShowDialog(CurrencyDefinition currency, int amount, IAPTrafficSource trafficSource, Action<bool>? onBack = null)
    {
        if (amount == 0 || CanAfford(currency, amount)) return true;
        if (CanOffer(currency))
        {
            coroutineRunner.StartCoroutine(OfferGems(currency, amount, trafficSource, onBack));
            return false;
        }
        ShowSimpleNotEnoughGemsPopup(currency, amount);
        return false;
    }

    /// <summary>A song can't wait for several purchases: one pack has to cover what is missing.</summary>
    public bool CanOfferForContinue(CurrencyAmountTO cost) => cost.currency == gameConfig.CommonCurrencies.HardCurrency
        && gemProviders?.HasEnoughForContinue(cost.amount - userCurrencies.GetActualValue(cost.currency)) == true;

    /// <param name="onBack">The player is back from the gems on offer; true when they have enough now.</param>
    public void OfferGemsForContinue(CurrencyAmountTO cost, Action<bool> onBack) =>
        coroutineRunner.StartCoroutine(OfferGems(cost.currency!, cost.amount, IAPTrafficSource.RhythmGameContinue, onBack));

    void ShowSimpleNotEnoughGemsPopup(CurrencyDefinition currency, int amount)
    {
        var owned = userCurrencies.GetActualValue(currency);
        screenManager.ShowWarning(TamberLang.GetTranslator("currency-not-enough").Bind("currency", currency.NameLoc)
            .Bind("amount", amount).Bind("owned", owned).Bind("required", amount - owned));
    }

    IEnumerator OfferGems(CurrencyDefinition currency, int amount, IAPTrafficSource trafficSource, Action<bool>? onBack)
    {
        var hasCome = false;
        void SetUp(BuyGemsDialog dialog)
        {
            hasCome = true;
            dialog.Setup(amount - userCurrencies.GetActualValue(currency), trafficSource);
        }

        yield return appStateMonitor.appState == AppStateType.RhythmGame
            ? screenManager.ShowDialog<BuyGemsRhythmGameDialog>(SetUp) : screenManager.ShowDialog<BuyGemsFrontendDialog>(SetUp);
        if (!hasCome) ShowSimpleNotEnoughGemsPopup(currency, amount);
        if (onBack == null) yield break;
        // The gems are still on their way.
        while (interactionLocker.Locked) yield return null;
        onBack(CanAfford(currency, amount));
    }

    /// <summary>How likely each prize is stands on a page of the web, where the game has one.</summary>
    public bool CanShowDropRateInfoDialog => DropRateURL.Length > 0;

    public string DropRateURL => URLUtils.GetDropRatesInfoURL(gameConfig);

    public void ShowGachaBoxDropRateInfoDialog() => ShowDropRateDialog("GachaBox-DropRatesInfo");

    public void ShowTotaliserDropRateInfoDialog() => ShowDropRateDialog("TotaliserEvent-DropRatesInfo");

    void ShowDropRateDialog(string textId) => popupSignal.Dispatch(new()
    {
        PrefabAsset = gameConfig.UIConfig.Screens.DropRateInfoDialog, DisableBlurBackground = true,
        TitleLoc = TamberLang.GetTranslator(textId + "Title"), DescriptionLoc = TamberLang.GetTranslator(textId),
        ButtonALoc = TamberLang.GetTranslator(textId + "Btn"), ActionA = () => URLUtils.Open(DropRateURL),
        ButtonBLoc = TamberLang.GetTranslator("ok"),
    });
}
