using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Workshop.Cheats;

/// <summary>
/// Executes cheats. They are commands like any other, and may be refused: <see cref="Reported"/> tells the result of each.
/// </summary>
public sealed class CheatRunner(IMorvicClient morvicClient, GameConfig gameConfig, EventBus eventBus)
{
    public event Action<string>? Reported;

    /// <summary>Why the latest cheat was refused. Null if it succeeded.</summary>
    public string? Refusal { get; private set; }

    /// <returns>The transaction that the cheat caused. Null if it was refused, or gave the player nothing.</returns>
    public Transaction? Run(CheatType cheat, int value1 = 0, int value2 = 0, string? string1 = null, long longValue1 = 0,
        bool dontMarkTransactionsAsSeen = false)
    {
        Cheat_MorvicAudit audit = new(gameConfig.Root)
        {
            cheat = cheat, value1 = value1, value2 = value2, string1 = string1 ?? "", longvalue1 = longValue1,
            dontMarkTransactionsAsSeen = dontMarkTransactionsAsSeen,
        };
        var values = string.Join(
            ", ", ((object?[])[value1, value2, longValue1, string1]).Where(static value => value is not (null or 0 or 0L or "")));
        var transaction = Run(audit, values == "" ? $"{cheat}" : $"{cheat} ({values})");
        if (cheat == CheatType.SkipTime && Refusal == null) TellOfSkip(TimeSpan.FromMinutes(value1));
        return transaction;
    }

    void TellOfSkip(TimeSpan skipped)
    {
        foreach (var countdown in ObjectFinderUtils.FindObjects<TimeElement>()) countdown.OnCheatTimeChanged(skipped);
        eventBus.Fire(new TimeCheatEvent());
    }

    public Transaction? Run(MorvicCmdAudit command, string name)
    {
        Transaction? transaction = null;
        var result = morvicClient.ExecuteAndCaptureEvents<Transaction>(command, raised => transaction = raised);
        Refusal = result.IsSuccessful ? null : $"{name} was refused: {result.ErrorMessage} ({(int)result.Error})";
        Say(Refusal ?? $"{name}: done");
        return transaction;
    }

    public void Say(string what) => Reported?.Invoke(what);
}
