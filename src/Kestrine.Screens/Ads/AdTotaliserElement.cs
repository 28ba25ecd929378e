/*
 * Draws one step of the ad ladder: how many ads it takes, whether it has been reached, and a
 * reward on its left or right side. Setup stores the count and hides both reward slots.
 * SetupReward then shows one slot, fills it and remembers it in currentReward, which
 * SetRewardCollected and RewardUnlockedAnimation work on. Setup has to run before SetupReward,
 * because it would hide the chosen slot again.
 */
using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Screens.Ads;

/// <summary>A step of the ladder: the number of ads, and the reward for them.</summary>
public sealed class AdTotaliserElement : UIElement
{
    [Authored] TamberText adCountRequiredLabel = null!;
    [Authored] Image totaliserFill = null!;
    /// <summary>The line that connects this step with the next one above it. Shown if the player has completed both steps.</summary>
    [Authored] SceneObject topConnector = null!;
    [Authored] SceneObject adCountRequired = null!;
    [Authored] SceneObject completedCheckmark = null!;
    [Authored] AdTotaliserElementReward leftReward = null!, rightReward = null!;
    [Authored] FlowMotion totaliserFillAnimation = null!;

    /// <summary>
    /// Null until SetupReward has chosen a side, and until then there is no unlock animation and
    /// SetRewardCollected does nothing. Setup leaves it unchanged.
    /// </summary>
    AdTotaliserElementReward? currentReward;

    public int AdsRequiredCount { get; private set; }
    public FlowMotion TotaliserFillAnimation => totaliserFillAnimation;
    public FlowMotion? RewardUnlockedAnimation => currentReward ? currentReward.RewardUnlockedAnimation : null;

    public void Setup(int adsRequired)
    {
        AdsRequiredCount = adsRequired;
        adCountRequiredLabel.SetLoc(adsRequired);
        rightReward.Object.Active = false;
        leftReward.Object.Active = false;
    }

    public void SetFilled(bool filled)
    {
        completedCheckmark.Active = filled;
        totaliserFill.Object.Active = filled;
        adCountRequired.Active = !filled;
    }

    public void SetTopConnectorUI(bool show) => topConnector.Active = show;

    /// <summary>
    /// For null or another kind of reward only the side is chosen, and the slot keeps its picture,
    /// count and collected mark.
    /// </summary>
    public void SetupReward(bool isLeftReward, BaseRewardTO? reward)
    {
        currentReward = isLeftReward ? leftReward : rightReward;
        leftReward.Object.Active = isLeftReward;
        rightReward.Object.Active = !isLeftReward;
        // A currency without an icon still shows its amount. A card box shows its first card
        // option, and only if that card has a picture.
        if (reward is CurrencyRewardTO { Currency: { } paid }) currentReward.Setup(paid.currency?.IconAsset, paid.amount);
        else if (reward is GachaBoxRewardTO { GachaBox: { } box } && box.IsCardRewards()
            && box.cardSelection?.cardOptions.FirstOrDefault() is { card.texture: { } picture } option)
            currentReward.Setup(picture, option.count);
    }

    public void SetRewardCollected()
    {
        if (currentReward) currentReward.SetCollected();
    }
}

public sealed class AdTotaliserElementReward : UIElement
{
    [Authored] DynamicContextImage rewardImage = null!;
    [Authored] TamberText rewardCount = null!;
    [Authored] FlowMotion rewardUnlockedAnimation = null!;
    [Authored] SceneObject collectedRooster = null!;

    public FlowMotion RewardUnlockedAnimation => rewardUnlockedAnimation;

    public void Setup(VantorAsset? image, int count)
    {
        rewardImage.TrySetImage(image);
        rewardCount.SetLoc(count);
        // Filling a slot clears its collected mark, so SetCollected has to come after Setup.
        collectedRooster.Active = false;
    }

    public void SetCollected() => collectedRooster.Active = true;
}
