using Kestrine.Game.Commands;
using Kestrine.Game.UI.Images;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Promotions;

/// <summary>Welcomes a returning player with a gift. The player gets it no matter how they close the dialog.</summary>
public sealed class ReactivationBundleDialog : UIDialog, IBackButtonHandler
{
    [Inject] readonly IMorvicClient morvicClient = null!;

    [Authored] TamberText? titleText = null, descriptionText = null, buttonText = null;
    [Authored] UIButton claimButton = null!;
    [Authored] RewardElement? rewardElement = null;
    [Authored] SceneObject? rewardParent = null;
    [Authored] StreamableImageUI streamableImage = null!;

    readonly List<RewardElement> spawnedRewardElements = [];
    ReactivationBundleTemplate bundleTemplate = null!;
    Action<Transaction?>? completeAction;
    bool debugCheat;

    /// <summary>The element that shows the last currency in the gift. Null if the gift contains no currency.</summary>
    public UIRect? CurrencySource { get; private set; }

    [Inject]
    void Listen() => AddExits(Claim, claimButton);

    /// <param name="onComplete">Called with the transaction that gives the gift, or with null if the rules refused the gift.</param>
    /// <param name="debugCheat">Whether the gift can be claimed before it is due.</param>
    public void Setup(ReactivationBundleTemplate template, Action<Transaction?>? onComplete, bool debugCheat = false)
    {
        bundleTemplate = template;
        completeAction = onComplete;
        this.debugCheat = debugCheat;
        ShowRewards();
        if (titleText && template.titleReplacementLoc is { } title) titleText.SetLoc(title);
        if (descriptionText && template.descriptionReplacementLoc is { } description) descriptionText.SetLoc(description);
        if (buttonText && template.buttonTextReplacementLoc is { } button) buttonText.SetLoc(button);
        streamableImage.Object.Active = template.imageReplacement != null;
        streamableImage.Load(template.imageReplacement);
    }

    void ShowRewards()
    {
        foreach (var element in spawnedRewardElements) element.Object.Destroy();
        spawnedRewardElements.Clear();
        CurrencySource = null;
        if (!rewardElement || !rewardParent) return;
        rewardElement.Object.Active = false;
        foreach (var reward in bundleTemplate.rewards)
        {
            var element = vantorFactory.InstantiateFromPrefab(rewardElement, rewardParent)!;
            element.Object.Active = true;
            element.Setup(reward);
            spawnedRewardElements.Add(element);
            if (reward is CurrencyRewardTemplate) CurrencySource = element.Rect;
        }
    }

    void Claim()
    {
        // If this is a second tap, the dialog is already closing.
        if (!CanClose()) return;
        ClaimReactivationBundle_MorvicAudit claim = new(bundleTemplate.Root)
        {
            reactivationBundle = bundleTemplate, debugAllow = debugCheat,
        };
        var transaction = morvicClient.ExecuteAndCaptureEvent<Transaction>(claim).Value;
        completeAction?.Invoke(transaction);
        Close();
    }

    public bool OnBackButton()
    {
        Claim();
        return State != ScreenState.TransitioningOut;
    }
}
