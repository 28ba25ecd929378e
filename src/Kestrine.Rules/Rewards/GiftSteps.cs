/*
 * Records gifts, rewards known only by their template, and the rewards of an opened link as
 * transaction steps. The constructors with arguments wrap their data in StepTO, and the properties
 * read it back, giving null if there is no StepTO. A gift and a plain reward take the root from
 * the object they wrap, while the link step gets it as an argument.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>A gift. The steps of its rewards have this step as their parent.</summary>
public sealed class RewardGiftedTransactionStep : AnnouncedTransactionStep<RewardGiftedTransactionStep, RewardGiftedTransactionStepTO>
{
    public RewardGiftedTransactionStep() { }
    /// <summary>
    /// The reward must not be null, as its Root is read to create the TO.
    /// </summary>
    public RewardGiftedTransactionStep(ClaimableReward reward) => StepTO = new(reward.Root) { reward = reward };

    public ClaimableReward? Reward => StepTO?.reward;
    /// <summary>The giver's message, or null if there is none.</summary>
    public string? Message => Reward is { message: { Length: > 0 } message } ? message : null;

    /// <summary>
    /// Prints "(null)" if the reward or its id is missing, so logging a step without data doesn't
    /// fail.
    /// </summary>
    public override string ToString() => $"RewardGiftedTransactionStep: {Reward?.id ?? "(null)"}";
}

public sealed class BasicRewardTransactionStep : TransactionStepWithTO<BasicRewardTransactionStepTO>
{
    public BasicRewardTransactionStep() { }
    public BasicRewardTransactionStep(BaseRewardTemplate rewardTemplate) =>
        StepTO = new(rewardTemplate.Root) { rewardTemplate = rewardTemplate };

    public BaseRewardTemplate? RewardTemplate => StepTO?.rewardTemplate;
}

/// <summary>The rewards of a link that the player has opened.</summary>
public sealed class DeepLinkRewardCollectionTransactionStep
    : AnnouncedTransactionStep<DeepLinkRewardCollectionTransactionStep, DeepLinkRewardCollectionTransactionStepTO>
{
    public DeepLinkRewardCollectionTransactionStep() { }
    /// <summary>
    /// Taking the root separately lets the step be created with an empty rewards array.
    /// </summary>
    public DeepLinkRewardCollectionTransactionStep(TesselRoot root, LiveOpsDeeplinkRewardTemplate template, BaseRewardTemplate[] rewards) =>
        StepTO = new(root) { liveOpsDeepLinkTemplate = template, rewards = rewards };

    public BaseRewardTemplate[]? Rewards => StepTO?.rewards;

    public override string ToString() => "DeepLinkRewardCollectionTransactionStep";
}
