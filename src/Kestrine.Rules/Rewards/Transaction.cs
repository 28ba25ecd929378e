namespace Kestrine.Rules.Rewards;

/// <summary>
/// Everything that one action of the player gave or took, as a list of steps. The rules change the profile and add steps; the command that
/// created the transaction completes it. After that, the profile stores it until the player has seen it.
/// </summary>
public sealed partial class Transaction
{
    [Inject] readonly IMorvicDiContainer injector = null!;
    [Inject] readonly UserTransactions unseenTransactions = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;

    readonly List<TransactionStep> steps = [];
    List<TransactionStep>? collatedSteps;
    bool finalized;

    /// <summary>The record that the profile stores.</summary>
    public TransactionTO TransactionTo { get; set; } = null!;

    public RewardSource Source => TransactionTo.source;
    /// <summary>The milestone that the player has reached, for screens that show its reward at once. Not stored.</summary>
    public StarMilestoneTemplate? StarMilestone { get; set; }

    [Inject]
    void OnInjected(GameConfig gameConfig) => TransactionTo = new(gameConfig.Root);

    public void Setup(RewardSource rewardSource) => TransactionTo.source = rewardSource;

    /// <summary>Restores a stored transaction. No steps may have been added before.</summary>
    public void PopulateFromTransactionTO(TransactionTO transactionTo)
    {
        if (TransactionTo.steps.Count > 0)
            throw new InvalidOperationException("Transaction already have steps, why are we setting the TO on top?");
        TransactionTo = transactionTo;
    }

    /// <param name="parentStep">
    /// The step that caused the new step, such as the box that a song came from. Its source is used for the new step, too.
    /// </param>
    public void AddStep(TransactionStep step, TransactionStep? parentStep = null, RewardSource? overwriteSource = null)
    {
        if (finalized) throw new InvalidOperationException("Rewarding group already finalized, can not add new steps");
        step.OnAddedToParent(this);
        step.ParentStep = parentStep;
        step.Source = overwriteSource ?? parentStep?.Source ?? Source;
        injector.Inject(step);
        steps.Add(step);
        if (step.BaseStepTO is { } record) TransactionTo.steps.Add(record);
    }

    /// <summary>
    /// Announces every step, and stores the transaction. Steps get their uids last, so event listeners can't use the uids yet.
    /// </summary>
    public void Complete()
    {
        if (finalized) throw new InvalidOperationException("Rewarding group already finalized, you shouldn't finalize again");
        finalized = true;
        foreach (var step in steps)
            step.Complete(this, events);
        if (analytics.Enabled)
            foreach (var step in steps)
                step.SendAnalytic(this, analytics);
        events.DispatchAllocated(this);
        unseenTransactions.AddUnseenTransactions(this);
    }
}
