using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Rewards;

/// <summary>Tells the rules what the player has seen, and shows what has no show of its own, one step after the other.</summary>
public sealed class TransactionStepRewarderHelper
{
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    readonly Queue<TransactionStep> transactionsToShow = [];
    readonly List<Action> onCompleteActions = [];
    bool showing;

    /// <param name="onComplete">Called when nothing waits any more.</param>
    public void ShowUnseenRewardsForTransactionSteps(TransactionStep? step, IReadOnlyList<Type>? stepTypesToIgnore, Action? onComplete) =>
        ShowUnseenRewardsForTransactionSteps(step == null ? [] : [step], stepTypesToIgnore, onComplete);

    public void ShowUnseenRewardsForTransactionSteps(IEnumerable<TransactionStep> steps, IReadOnlyList<Type>? stepTypesToIgnore, Action? onComplete)
    {
        if (onComplete != null) onCompleteActions.Add(onComplete);
        foreach (var step in steps)
            if (!step.Seen && !UserTransactions.ShouldLeaveTransactionStep(step, stepTypesToIgnore)) transactionsToShow.Enqueue(step);
        if (!showing) coroutineRunner.StartCoroutine(ShowWaiting());
    }

    IEnumerator ShowWaiting()
    {
        showing = true;
        try
        {
            while (transactionsToShow.TryDequeue(out var step)) yield return ShowReward(step);
        }
        finally { showing = false; }
        // One that is added by another stays for the next time.
        Action[] callbacks = [.. onCompleteActions];
        onCompleteActions.Clear();
        foreach (var callback in callbacks) callback();
    }

    /// <summary>What it gave is the player's already, so it needn't be shown twice.</summary>
    public IEnumerator ShowReward(TransactionStep step)
    {
        SendTransactionStepSeenAudit(step);
        if (step.CanShowReward() && ToReward(step) is { } reward) yield return screenManager.ShowDialog<GenericRewardScreen>(screen => screen.Setup(reward));
    }

    /// <summary>Null for what there is no picture of.</summary>
    BaseRewardTemplate? ToReward(TransactionStep step) => step switch
    {
        CurrencyTransactionStep { AmountGained: > 0 } gain => new CurrencyRewardTemplate(gameConfig.Root) { Currency = gain.Currency, Amount = gain.AmountGained },
        CallingCardUnlockedTransactionStep card => new CallingCardRewardTemplate(gameConfig.Root) { callingCard = card.CallingCard },
        EmojiUnlockedTransactionStep emoji => new EmojiRewardTemplate(gameConfig.Root) { emoji = emoji.Emoji },
        TrackSkinUnlockedTransactionStep skin => new TrackSkinRewardTemplate(gameConfig.Root) { trackSkin = skin.TrackSkin },
        ProfileIconUnlockedTransactionStep icon => new ProfileIconRewardTemplate(gameConfig.Root) { profileIcon = icon.ProfileIcon },
        CosmeticRewardTransactionStep { StepTO: { } drawn } =>
            drawn.callingCard is { } card ? new CallingCardRewardTemplate(gameConfig.Root) { callingCard = card }
            : drawn.trackSkin is { } skin ? new TrackSkinRewardTemplate(gameConfig.Root) { trackSkin = skin }
            : drawn.profileIcon is { } icon ? new ProfileIconRewardTemplate(gameConfig.Root) { profileIcon = icon }
            : new EmojiRewardTemplate(gameConfig.Root) { emoji = drawn.emoji },
        BasicRewardTransactionStep basic => basic.RewardTemplate,
        _ => null,
    };

    public void SendAllTransactionStepsSeenAudit(Transaction? transaction)
    {
        if (transaction != null) morvicClient.Execute(new MarkTransactionSeen_MorvicAudit(gameConfig.Root) { uid = transaction.TransactionTo.uid });
    }

    public void SendTransactionStepSeenAudit(TransactionStep? step) => SendTransactionStepsSeenAudit(step == null ? [] : [step]);

    public void SendTransactionStepsSeenAudit(IEnumerable<TransactionStep>? steps)
    {
        List<int> uids = [.. steps?.Where(step => !step.Seen).Select(step => step.Uid).Where(uid => uid != 0).Distinct() ?? []];
        if (uids.Count > 0) morvicClient.Execute(new MarkTransactionStepSeen_MorvicAudit(gameConfig.Root) { uids = uids });
    }

    /// <summary>Each currency once, in the order in which they first appear.</summary>
    public static List<CurrencyDefinition> GetAllCurrenciesChanged(Transaction? transaction) =>
        [.. transaction?.FindAllStepsOfType<CurrencyTransactionStep>().Select(step => step.Currency).OfType<CurrencyDefinition>().Distinct() ?? []];
}
