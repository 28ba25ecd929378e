using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Rewards;

/// <summary>A bubble at a reward that says what it is good for, or why the player can't have it.</summary>
public sealed class RewardDetailsPopup : UIElement
{
    [Inject] readonly RewardElementTexts rewardElementTexts = null!;

    [Authored] UiElementVerticalTracker? tracker = null;
    [Authored] TamberText? text = null;
    [Authored] UIButton? closeBtn = null;
    [Authored] FlowMotion? showAnimation = null, hideAnimation = null;

    [Inject]
    void Listen()
    {
        closeBtn.TryAddListener(Hide);
        // What can't be seen must take no touches.
        if (hideAnimation) hideAnimation.Settings.OnSequenceComplete.Add(() => Object.Active = false);
    }

    /// <summary>Whether there is more to say than its name.</summary>
    public bool CanShowReward(BaseRewardTemplate? rewardTemplate)
    {
        var translator = rewardElementTexts.GetLongTranslator(rewardTemplate);
        translator?.ManuallyRelease();
        return translator != null;
    }

    /// <param name="rectTransform">The reward that was tapped.</param>
    public void Setup(BaseRewardTemplate? rewardTemplate, UIRect rectTransform) =>
        Show(rewardElementTexts.GetLongTranslator(rewardTemplate), rectTransform);

    public void SetupForNotClaimable(BaseRewardTemplate? rewardTemplate, UIRect rectTransform) =>
        Show(TamberLang.GetTranslator(rewardTemplate is GachaBoxRewardTemplate ? "season-pass-reward-nosongsleft"
            : "season-pass-reward-alreadyowned"), rectTransform);

    void Show(TamberLangTranslator? translator, UIRect rectTransform)
    {
        if (text) text.SetLoc(translator);
        else translator?.ManuallyRelease();
        if (tracker) tracker.StartTracking(rectTransform, default, 0);
        Show();
    }

    public void Show()
    {
        if (hideAnimation) hideAnimation.Skip();
        Object.Active = true;
        if (showAnimation) showAnimation.PlayFromStart();
    }

    public void Hide()
    {
        if (showAnimation) showAnimation.Skip();
        if (!hideAnimation) Object.Active = false;
        else if (Object.Active) hideAnimation.PlayFromStart();
    }

    /// <summary>It goes with its screen, and doesn't come back with it.</summary>
    protected override void OnDisabled() => Object.Active = false;
}
