/*
 * Keeps a currency balance and the state of a counter that has a count and reset times, as small
 * records for use inside larger ones.
 */
namespace Kestrine.Model.Player;

public enum CounterIntervalState : byte { NA, Available, OnCooldown }

[Record]
public partial class CurrencyAmountTO : TesselItem
{
    [F(1)] public partial CurrencyDefinition? currency { get; set; }
    [F(2, Always)] public int amount;
}

[Record]
public partial class CounterIntervalStateTO : TesselItem
{
    [F(1)] public CounterIntervalState State;
    /// <summary>
    /// ZigZag keeps small negative numbers short when written: -1 becomes 1, and 1 becomes 2.
    /// </summary>
    [F(2, ZigZag)] public int Count;
    [F(3)] public partial DateTime CooldownResetTime { get; set; }
    [F(4)] public partial DateTime CountResetTime { get; set; }
    [F(5, ZigZag)] public int CountThisSession;
}
