using Kestrine.Game.Commands;
using Kestrine.Game.UI.Images;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Promotions;

/// <summary>Welcomes a player back with a gift. However they leave, they take it along.</summary>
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

    /// <summary>The picture of the last currency in it.</summary>
    public UIRect? CurrencySource { get; private set; }

    [Inject]
    void Listen() => AddExits(Claim, claimButton);

    /// <param name="onComplete">Gets what the player was given, if the rules agreed.</param>
    /// <param name="debugCheat">Claims it also before it is due.</param>
    public void Setup(ReactivationBundleTemplate template, Action<Transaction?>? onComplete, bool debugCheat = false)
    {
        (bundleTemplate, completeAction, this.debugCheat) = (template, onComplete, debugCheat);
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
        // A second tap finds it on its way out.
        if (!CanClose()) return;
        ClaimReactivationBundle_MorvicAudit claim = new(bundleTemplate.Root) { reactivationBundle = bundleTemplate, debugAllow = debugCheat };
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
