using Vantor.Animation;

namespace Kestrine.Screens.Collection;

/// <summary>Shows how many of the songs that a wishlist box needs are on the player's wishlist.</summary>
public sealed class WishlistProgressElement : UIElement
{
    const float FillDuration = 0.4f;
    const string DefaultText = "wishlist-progress-default";

    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;

    [Authored] TamberText? currentValue = null, requiredValue = null;
    [Authored] TamberText? fullTextValueLabel = null;
    /// <summary>The translation id of a text with "count", "max" and "remaining".</summary>
    [Authored] string fullTextValueKey = "";
    [Authored] FlowMultiToggle? state = null;
    [Authored] string ProgressFullParam = "ProgressFull";
    /// <summary>
    /// Whether each new wish is shown at once. If not, the caller shows it by <see cref="UpdateValues"/>, for example when the flying heart
    /// arrives.
    /// </summary>
    [Authored] bool updateProgressOnChange = true;
    [Authored] Image? progressBar = null;
    [Authored] UIRect heartFlyToLocation = null!;
    [Authored] FlowMotion? justReachedFull = null;

    public UIRect HeartFlyToLocation => heartFlyToLocation;

    [Inject]
    void Listen(Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated)
    {
        if (updateProgressOnChange) likedBeatmapsUpdated.Add(_ => UpdateValues(instant: false), this);
        UpdateValues(instant: true);
    }

    protected override void OnEnabled() => UpdateValues(instant: true);

    public void UpdateValues(bool instant)
    {
        var liked = likedBeatmapsSystem.GetTotalNumLikedAndUnownedBeatmaps();
        var required = likedBeatmapsSystem.GetTotalRequiredLikedBeatmapsForBoxSlot();
        var fill = required < 1 ? 1 : Math.Min(1, (float)liked / required);
        if (progressBar) Fill(progressBar, fill, instant, isGoal: liked == required);
        if (currentValue) currentValue.SetLoc(liked);
        if (requiredValue) requiredValue.SetLoc(required);
        if (state) state[ProgressFullParam] = liked >= required;
        // Above the goal, only the number of wishes is shown: "12 of 3" would make no sense.
        if (liked > required) UIUtils.TrySetLoc(fullTextValueLabel, liked);
        else
            UIUtils.TrySetLoc(fullTextValueLabel, TamberLang.GetTranslator(fullTextValueKey == "" ? DefaultText : fullTextValueKey)
                .Bind("count", liked).Bind("max", required).Bind("remaining", required - liked));
    }

    void Fill(Image bar, float fill, bool instant, bool isGoal)
    {
        if (!instant && isGoal && justReachedFull && fill > bar.FillAmount) justReachedFull.PlayFromStart();
        Tweens.KillAll(this);
        if (instant) bar.FillAmount = fill;
        else Tweens.To(() => bar.FillAmount, amount => bar.FillAmount = amount, fill, FillDuration).SetOwner(this);
    }
}
