namespace Kestrine.Screens.Rewards;

/// <summary>What rewards are called, and what they are good for.</summary>
public sealed class RewardElementTexts
{
    public TamberLangTranslator? GetShortTranslator(BaseRewardTemplate? rewardTemplate) => null; // empty yet
    public TamberLangTranslator? GetLongTranslator(BaseRewardTemplate? rewardTemplate) => null; // empty yet
}
