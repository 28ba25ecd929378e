using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Shop;

/// <summary>Shows the rewards in an offer, each with its picture and its number.</summary>
public sealed class ShopItemRewards : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;

    /// <summary>Elements for the offer's rewards. If there are more rewards than elements, the last element is copied.</summary>
    [Authored] RewardElement[] rewards = [];
    /// <summary>The row of rewards. It is scaled down if the rewards don't fit into it.</summary>
    [Authored] UIRect? rewardsRow = null;
    /// <summary>
    /// The number of rewards that fit into the row without scaling it down. If 0, it is the number of elements in the template.
    /// </summary>
    [Authored] float roomForRewards = 0;
    /// <summary>
    /// Elements for everything that a random reward may contain, shown instead of a question mark. If there are too few elements, the last
    /// one is copied.
    /// </summary>
    [Authored] RewardElement[] surprises = [];
    /// <summary>The parent of the rewards if the offer has a picture. If null, rewards aren't shown together with a picture.</summary>
    [Authored] SceneObject? rewardsBesidePicture = null;
    /// <summary>Elements that repeat the first currency in the offer.</summary>
    [Authored] CostElement[] extraFirstCurrencyRewards = [];
    /// <summary>Visible only if the offer contains a currency.</summary>
    [Authored] SceneObject[] firstCurrencyRewardObjects = [];
    /// <summary>Elements for the offer's second currency, its third one, and so on.</summary>
    [Authored] CostElement[] otherCurrencyRewards = [];
    /// <summary>Shows how long the player can play with full boxes after buying the offer.</summary>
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
