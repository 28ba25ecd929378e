using Kestrine.Game.Widgets.Currencies;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Boxes;

/// <summary>A chest among rewards: comes in, and then gives what is in it.</summary>
public sealed class ChestRewardElement : Component
{
    [Authored] public MotionChainStep? animateInStep = null;
    [Authored] public GroupChainStep? rewardStep = null;
}

/// <summary>A currency that a box may bring.</summary>
public sealed class PossibleRewardElement : UIElement
{
    [Authored] public CurrencyElement? currencyElement = null;
}
