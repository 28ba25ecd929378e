namespace Kestrine.Screens.Boxes;

/// <summary>The animations of a chest among rewards: its entrance, and then the reward in it.</summary>
public sealed class ChestRewardElement : Component
{
    [Authored] MotionChainStep? animateInStep = null;
    [Authored] GroupChainStep? rewardStep = null;

    public void AddAnimateInToChain(GroupChainStep chain) => Add(chain, animateInStep);
    public void AddRewardToChain(GroupChainStep chain) => Add(chain, rewardStep);

    static void Add(GroupChainStep chain, BaseChainStep? step)
    {
        if (step) chain.Steps.Add(step);
    }
}

/// <summary>A currency that a box may bring.</summary>
public sealed class PossibleRewardElement : UIElement
{
    [Authored] CurrencyElement? currencyElement = null;

    public void Setup(CurrencyDefinition currency)
    {
        if (currencyElement) currencyElement.Setup(currency);
    }
}
