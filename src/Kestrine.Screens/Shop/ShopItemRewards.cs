using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Shop;

/// <summary>What an offer gives, each thing with its picture and its number.</summary>
public sealed class ShopItemRewards : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;

    /// <summary>Show the offer's rewards. If there are more rewards than elements, the last element is cloned.</summary>
    [Authored] RewardElement[] rewards = [];
    /// <summary>The row of rewards. It is scaled down when there isn't enough room.</summary>
    [Authored] UIRect? rewardsRow = null;
    /// <summary>How many rewards fit into the row before it is scaled down. 0 for the number of the template's elements.</summary>
    [Authored] float roomForRewards = 0;
    /// <summary>
    /// Show everything that a random reward may contain, instead of a question mark. If there is more, the last element is cloned.
    /// </summary>
    [Authored] RewardElement[] surprises = [];
    /// <summary>The parent of the rewards if the offer has a picture. If null, the picture replaces the rewards.</summary>
    [Authored] SceneObject? rewardsBesidePicture = null;
    /// <summary>Repeat the first currency that the offer gives.</summary>
    [Authored] CostElement[] extraFirstCurrencyRewards = [];
    /// <summary>Shown only if the offer gives a currency.</summary>
    [Authored] SceneObject[] firstCurrencyRewardObjects = [];
    /// <summary>Show the offer's second currency, its third, and so on.</summary>
    [Authored] CostElement[] otherCurrencyRewards = [];
    /// <summary>Shows for how long the offer lets the player play on although their boxes are full.</summary>
    [Authored] TimeElement? hardGatePassTime = null;

    SceneObject? rewardsHome;

    public UIRect? First => rewards.Length > 0 ? rewards[0].Object.Rect : null;

    [Inject]
    void Init()
    {
        if (roomForRewards <= 0) roomForRewards = rewards.Length;
        rewardsHome = rewards.Length > 0 ? rewards[0].Object.Parent : null;
    }

    public void Setup(ShopOffer offer, bool hasPicture)
    {
        ShowRewards(ShowSurprises(offer) || hasPicture && !rewardsBesidePicture ? [] : offer.Rewards);
        if (rewardsBesidePicture)
            foreach (var reward in rewards) reward.Object.SetParent(hasPicture ? rewardsBesidePicture : rewardsHome, false);
        ShowCurrencies(offer);
        ShowTimeToPlayOn(offer);
    }

    static bool IsSomething(BaseRewardTemplate reward) =>
        reward is not CurrencyRewardTemplate money || money is { Currency: not null, Amount: > 0 };

    void ShowRewards(IReadOnlyList<BaseRewardTemplate> contents)
    {
        List<RewardTemplateWrapper> stacks = [];
        foreach (var reward in contents.Where(IsSomething))
            if (!stacks.Exists(stack => stack.TryAddToCount(reward))) stacks.Add(RewardTemplateWrapper.Create(reward));
        if (rewardsRow) rewardsRow.Object.LocalScale = Vector3.One * Math.Min(1, roomForRewards / Math.Max(1, stacks.Count));
        rewards = Fill(rewards, stacks);
    }

    bool ShowSurprises(ShopOffer offer)
    {
        if (surprises.Length == 0) return false;
        List<RewardTemplateWrapper> possible = offer.Rewards is not [CosmeticGachaBoxRewardTemplate surprise] ? []
            : [.. cosmeticRewards.GetContentToBeRewarded(surprise)
                .Select(static prize => RewardTemplateWrapper.Create(TransactionStepRewarderHelper.ToReward(prize)))];
        surprises[0].Object.Parent!.Active = possible.Count > 0;
        surprises = Fill(surprises, possible);
        return possible.Count > 0;
    }

    RewardElement[] Fill(RewardElement[] elements, List<RewardTemplateWrapper> stacks)
    {
        while (elements.Length > 0 && elements.Length < stacks.Count)
            elements = [.. elements, vantorFactory.InstantiateFromPrefab(elements[^1], elements[^1].Object.Parent)!];
        for (var i = 0; i < elements.Length; i++)
        {
            elements[i].Object.Active = i < stacks.Count;
            if (i < stacks.Count) elements[i].Setup(stacks[i]);
        }
        return elements;
    }

    void ShowCurrencies(ShopOffer offer)
    {
        List<CurrencyRewardTemplate> currencies = [.. offer.Rewards.OfType<CurrencyRewardTemplate>().Where(IsSomething)];
        foreach (var companion in firstCurrencyRewardObjects) companion.Active = currencies.Count > 0;
        foreach (var element in extraFirstCurrencyRewards) Show(element, 0);
        for (var i = 0; i < otherCurrencyRewards.Length; i++) Show(otherCurrencyRewards[i], i + 1);

        void Show(CostElement element, int index)
        {
            element.Object.Active = index < currencies.Count;
            if (index < currencies.Count) element.Initialise(currencies[index]);
        }
    }

    void ShowTimeToPlayOn(ShopOffer offer)
    {
        if (!hardGatePassTime) return;
        var time = offer.Rewards.OfType<HardGatePassRewardTemplate>().FirstOrDefault()?.duration ?? default;
        hardGatePassTime.Object.Active = time > TimeSpan.Zero;
        if (time > TimeSpan.Zero) hardGatePassTime.SetTimeText(time);
    }
}
