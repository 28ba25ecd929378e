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

    /// <summary>More of the last one are made where an offer has more rewards.</summary>
    [Authored] RewardElement[] rewards = [];
    /// <summary>Shrinks when it gets crowded.</summary>
    [Authored] UIRect? rewardsRow = null;
    /// <summary>How many fit before it does; as many as the template has, if it doesn't say.</summary>
    [Authored] float roomForRewards = 0;
    /// <summary>All that a surprise may bring, in place of one with a question mark. More are made of the last one.</summary>
    [Authored] RewardElement[] surprises = [];
    /// <summary>Where the rewards go when the offer has a picture. Without it, the picture takes their place.</summary>
    [Authored] SceneObject? rewardsBesidePicture = null;
    /// <summary>Name its first currency once more.</summary>
    [Authored] CostElement[] extraFirstCurrencyRewards = [];
    /// <summary>There only while the offer gives a currency.</summary>
    [Authored] SceneObject[] firstCurrencyRewardObjects = [];
    /// <summary>Its second currency, its third, and so on.</summary>
    [Authored] CostElement[] otherCurrencyRewards = [];
    /// <summary>The time to play on that it gives.</summary>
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
