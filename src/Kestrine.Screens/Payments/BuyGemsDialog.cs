using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Payments;

/// <summary>Whether the player has tried to buy. What came of it, their gems tell.</summary>
public enum BuyGemsDialogResult { NothingHappened, GemsBought }

/// <summary>For whoever lacks gems: the packs that a store sells, the smallest that is enough in the light. It closes after one try.</summary>
public abstract class BuyGemsDialog : UIDialog
{
    [Inject] readonly GemProviders gemProviders = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    /// <summary>More of the last one are made where the shop has more.</summary>
    [Authored] GemPackElement[] packs = [];
    /// <summary>In a song, what was bought flies there.</summary>
    [Authored] CurrencyTotalizerElement? gemsCount = null;
    [Authored] TamberText gemsRequiredLabel = null!;
    /// <summary>With "gems".</summary>
    [Authored] string gemAmountRequiredStringId = "buy-gems-required";
    [Authored] UIButton[] closeButtons = [];

    public override string? AnalayticsTrackingName => "Buy_More_Gems";
    public BuyGemsDialogResult Result { get; private set; }

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        foreach (var pack in packs) pack.Decided += CloseAfterTry;
    }

    void CloseAfterTry()
    {
        Result = BuyGemsDialogResult.GemsBought;
        TryClose();
    }

    bool CanBuyMoreGemsFromBundlesPopup => featureFlags.CanPurchaseMoreGemsFromBundlesPopup
        && requirements.IsRequirementsMet(gameConfig!.Config.ShowMoreBundlesInGameContinue);

    public void Setup(int gemAmountRequired, IAPTrafficSource trafficSource)
    {
        Result = BuyGemsDialogResult.NothingHappened;
        if (gemsCount) gemsCount.UpdateToLatestValues();
        gemsRequiredLabel.SetLoc(TamberLang.GetTranslator(gemAmountRequiredStringId).Bind("gems", gemAmountRequired));
        var isForContinue = trafficSource == IAPTrafficSource.RhythmGameContinue;
        var providers = gemProviders.SortedByAmount;
        var enough = gemProviders.FindBest(gemAmountRequired, isForContinue);
        // In the middle of a song, not everybody is to weigh packs against each other.
        if (isForContinue && enough != null && !CanBuyMoreGemsFromBundlesPopup)
            providers = [enough];
        else if (enough != null && !providers.Contains(enough)) providers = [enough, .. providers];
        while (packs is [.., var last] && packs.Length < providers.Count)
        {
            packs = [.. packs, vantorFactory.InstantiateFromPrefab(last, last.Object.Parent)!];
            packs[^1].Decided += CloseAfterTry;
        }
        for (var i = 0; i < packs.Length; i++)
        {
            packs[i].Object.Active = i < providers.Count;
            if (i >= providers.Count) continue;
            var isOffered = providers[i] == enough;
            packs[i].Setup(
                providers[i], isOffered, isForContinue && !isOffered ? IAPTrafficSource.RhythmGameContinueMoreBundles : trafficSource,
                gemsCount);
        }
    }
}

/// <summary>In the menus, which live on behind a play with their own.</summary>
public sealed class BuyGemsFrontendDialog : BuyGemsDialog;

public sealed class BuyGemsRhythmGameDialog : BuyGemsDialog;
