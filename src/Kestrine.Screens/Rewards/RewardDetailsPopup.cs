using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// A speech bubble next to a reward. It says what the reward is for, why the player can't have it, or how they can get it. Any touch or key
/// closes the bubble. Keys, and touches outside the bubble, also have their usual effect.
/// </summary>
public sealed class RewardDetailsPopup : UIElement
{
    [Inject] readonly RewardElementTexts rewardElementTexts = null!;

    [Authored] UiElementVerticalTracker? tracker = null;
    [Authored] TamberText? text = null;
    [Authored] UIButton? closeBtn = null;
    /// <summary>The part of the bubble that receives touches.</summary>
    [Authored] Graphic panel = null!;
    [Authored] FlowMotion? showAnimation = null, hideAnimation = null;

    double shownAt;

    [Inject]
    void Listen()
    {
        closeBtn.TryAddListener(Hide);
        if (hideAnimation) hideAnimation.Settings.OnSequenceComplete.Add(() => Object.Active = false);
    }

    /// <summary>Whether there is a text that says more about a reward than its name.</summary>
    public bool CanShowReward(BaseRewardTemplate? rewardTemplate)
    {
        var translator = rewardElementTexts.GetLongTranslator(rewardTemplate);
        translator?.ManuallyRelease();
        return translator != null;
    }

    /// <param name="rectTransform">The reward that was tapped, next to which the bubble appears.</param>
    public void Setup(BaseRewardTemplate? rewardTemplate, UIRect rectTransform) =>
        Show(rewardElementTexts.GetLongTranslator(rewardTemplate), rectTransform);

    /// <param name="promised">
    /// The reward that was originally promised. If it has nothing left to give, <paramref name="rewardTemplate"/> replaces it.
    /// </param>
    public void Setup(BaseRewardTemplate? rewardTemplate, BaseRewardTemplate? promised, UIRect rectTransform)
    {
        if (HasSongs(promised) && !HasSongs(rewardTemplate))
            Show(TamberLang.GetTranslator("reward-instead-of-song"), rectTransform);
        else Setup(rewardTemplate, rectTransform);
    }

    static bool HasSongs(BaseRewardTemplate? reward) => reward is GachaBoxRewardTemplate { GachaBox.BeatmapPicker: not null };

    public void SetupForNotClaimable(BaseRewardTemplate? rewardTemplate, UIRect rectTransform) =>
        Show(TamberLang.GetTranslator(rewardTemplate is GachaBoxRewardTemplate ? "season-pass-reward-nosongsleft"
            : "season-pass-reward-alreadyowned"), rectTransform);

    public void Show(TamberLangTranslator? translator, UIRect rectTransform)
    {
        if (text) text.SetLoc(translator);
        else translator?.ManuallyRelease();
        if (tracker) tracker.StartTracking(rectTransform, default, 0);
        Show();
    }

    public void Show()
    {
        if (hideAnimation) hideAnimation.Skip();
        panel.Touchable = true;
        Object.Active = true;
        shownAt = Time.Precise;
        if (showAnimation) showAnimation.PlayFromStart();
    }

    public void Hide()
    {
        if (!Object.Active || !panel.Touchable) return;
        // While the bubble disappears, touches must reach the elements behind it.
        panel.Touchable = false;
        if (showAnimation) showAnimation.Skip();
        if (hideAnimation) hideAnimation.PlayFromStart();
        else Object.Active = false;
    }

    protected override void OnUpdate()
    {
        foreach (var touch in Input.TouchEvents)
            // The touch that has opened the bubble may be among the events of this frame. It mustn't close the bubble.
            if (touch.Phase == TouchPhase.Began && touch.Time > shownAt && !panel.Rect.ContainsScreenPoint(touch.Position)) Hide();
    }

    protected override void OnEnabled() => Input.KeyEvent += OnKey;

    /// <summary>The bubble closes when its screen is hidden, so that it isn't visible when the screen returns.</summary>
    protected override void OnDisabled()
    {
        Input.KeyEvent -= OnKey;
        Object.Active = false;
    }

    /// <summary>
    /// Closes the bubble when a key is pressed. This happens before the key has any other effect, so a key that opens the bubble doesn't
    /// close it.
    /// </summary>
    void OnKey(Key key, bool isDown, double time)
    {
        if (isDown) Hide();
    }
}
