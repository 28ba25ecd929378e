namespace Kestrine.Screens.Shop;

/// <summary>For whoever lacks gems: the packs that a store sells, the smallest that is enough in the light. It closes after one try.</summary>
public abstract class BuyGemsDialog : UIDialog
{
    [Inject] readonly GemProviders gemProviders = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] GemPackElement[] packs = [];
    [Authored] TamberText gemsRequiredLabel = null!;
    /// <summary>With "gems".</summary>
    [Authored] string gemAmountRequiredStringId = "buy-gems-required";
    [Authored] UIButton[] closeButtons = [];

    public override string? AnalayticsTrackingName => "Buy_More_Gems";

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        foreach (var pack in packs) pack.Decided += () => TryClose();
    }

    bool CanBuyMoreGemsFromBundlesPopup => featureFlags.CanPurchaseMoreGemsFromBundlesPopup
        && requirements.IsRequirementsMet(gameConfig!.Config.ShowMoreBundlesInGameContinue);

    public void Setup(int gemAmountRequired, IAPTrafficSource trafficSource)
    {
        gemsRequiredLabel.SetLoc(TamberLang.GetTranslator(gemAmountRequiredStringId).Bind("gems", gemAmountRequired));
        var isForContinue = trafficSource == IAPTrafficSource.RhythmGameContinue;
        var providers = gemProviders.SortedByAmount;
        var enough = gemProviders.FindBest(gemAmountRequired, isForContinue);
        // In the middle of a song, not everybody is to weigh packs against each other.
        if (isForContinue && enough != null && !CanBuyMoreGemsFromBundlesPopup)
            providers = [enough];
        else if (enough != null && !providers.Contains(enough)) providers = [enough, .. providers];
        for (var i = 0; i < packs.Length; i++)
        {
            packs[i].Object.Active = i < providers.Count;
            if (i >= providers.Count) continue;
            var isOffered = providers[i] == enough;
            packs[i].Setup(
                providers[i], isOffered, isForContinue && !isOffered ? IAPTrafficSource.RhythmGameContinueMoreBundles : trafficSource);
        }
    }
}

/// <summary>In the menus, which live on behind a play with their own.</summary>
public sealed class BuyGemsFrontendDialog : BuyGemsDialog;

public sealed class BuyGemsRhythmGameDialog : BuyGemsDialog;
