using System.Collections;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Payments;

/// <summary>
/// Checks whether the player can pay. All offers use this class, so the player always gets the same message when they lack something.
/// </summary>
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

    /// <summary>Whether the player can pay the cost. False if there is no cost.</summary>
    public bool CanAfford(CurrencyAmountTO? cost) => cost != null && CanAfford(cost.currency, cost.amount);
    public bool CanAfford(CurrencyDefinition? currency, int amount) =>
        currency != null && amount != 0 && userCurrencies.CanAfford(currency, amount);

    /// <summary>Whether a player who lacks the currency can be offered some for real money.</summary>
    public bool CanOffer(CurrencyDefinition? currency) => featureFlags.NotEnoughGemsShowIAPPopup
        && currency == gameConfig.CommonCurrencies.HardCurrency && gemProviders?.SortedByAmount.Count > 0;

    public bool CanAffordOrShowDialog(CurrencyAmountTO? cost, IAPTrafficSource trafficSource, Action<bool>? onBack = null) =>
        cost?.currency is not { } currency || CanAffordOrShowDialog(currency, cost.amount, trafficSource, onBack);

    /// <summary>
    /// Returns whether the player can pay. If not, shows what is missing, or offers gems if the store sells any. The result is false even
    /// if the player then buys enough gems: they have to press the button again.
    /// </summary>
    /// <param name="onBack">Called when the player returns from the offer of gems, with true if they have enough now.</param>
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

    /// <summary>Whether a single gem pack covers the missing amount. To continue a song, the player can't buy several packs.</summary>
    public bool CanOfferForContinue(CurrencyAmountTO cost) => cost.currency == gameConfig.CommonCurrencies.HardCurrency
        && gemProviders?.HasEnoughForContinue(cost.amount - userCurrencies.GetActualValue(cost.currency)) == true;

    /// <param name="onBack">Called when the player returns from the offer of gems, with true if they have enough now.</param>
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
        // The input is locked while the bought gems fly to their counter.
        while (interactionLocker.Locked) yield return null;
        onBack(CanAfford(currency, amount));
    }

    /// <summary>Whether the game has a web page with the probability of each prize.</summary>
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
